#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/event.h"
#include "reflection/xml_serializable.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

namespace QuarnCore::Xml {

struct Members;

// Objects as XML, and back.
//
// A value is an element named after its place: "Hp" for a field, "property.Hp" for a marked property, "element" for an
// entry. Members come sorted by name, those that are none are left out, and a shared object is written at every place.
// "type" names the class where the place doesn't tell it.
//
// Reading is forgiving: what can't be read is logged on the logger "XmlUtil", given to OnError and left out. A name in
// a document creates only a type marked as data that fits its place. Writing ends with the first error.
class XmlSerializer {
 public:
  // With `clone`, properties marked IgnoreClone take no part.
  explicit XmlSerializer(bool clone = false) : cloning(clone) {}
  virtual ~XmlSerializer() = default;
  XmlSerializer(const XmlSerializer&) = delete;
  XmlSerializer& operator=(const XmlSerializer&) = delete;

  Event<const std::exception*> OnError;
  // Offers each child of an object's element, null for one that is no element, before the object's own members are
  // looked up. True from the last handler: the child is dealt with.
  EventOf<bool, XmlSerializer*, Any, pugi::xml_node> OnTrySetField;

  // ---- Documents ----

  // The root is named after the object's class unless a name is given.
  Ref<pugi::xml_document> ObjectToXml(const Any& data, const Text& root_name = std::nullopt);
  // The object that the root's "type" names.
  Any XmlToObject(const pugi::xml_document& doc);
  // An InvalidCastError when the root names a type that is no `type`.
  Any XmlToObject(const Type& type, const pugi::xml_document& doc);
  template <class T>
  T XmlToObject(const pugi::xml_document& doc) {
    return XmlToObject(TypeOf<T>(), doc).template As<T>();
  }
  // A deep copy of what the object's document would hold, with numbers to the last digit. Converters are not asked.
  Any CloneObject(const Any& data);

  // ---- Single elements ----

  // Never fails; gives none instead.
  virtual Any DecodeFromXml(const pugi::xml_node& data_element, const Type& type);
  template <class T>
  T DecodeFromXml(const pugi::xml_node& data_element) {
    return DecodeFromXml(data_element, TypeOf<T>()).template As<T>();
  }

  // ---- Names and converters, for the whole process. They are set at start-up. ----

  // True when it has made the value of the element.
  using TypeConverter =
      std::function<bool(XmlSerializer& ser, const pugi::xml_node& dataElement, const Type& decleardType, Any& data)>;
  // The same for one member: a field or property, or an entry with its index or key.
  using FieldConverter = std::function<bool(XmlSerializer& ser, const pugi::xml_node& dataElement, const Any& owner,
                                            const MemberInfo* field, const Any& key, Any& data)>;
  using TypeEncodeAlias = std::function<bool(const Type& type, std::string& typeName)>;
  using TypeDecodeAlias = std::function<bool(const std::string& typeName, const Type*& outType)>;
  static void AddTypeConverter(TypeConverter func);
  static void AddFieldConverter(FieldConverter func);
  // Both may be empty.
  static void AddTypeEncodeAlias(TypeEncodeAlias encode, TypeDecodeAlias decode);
  // Other names for the types of older documents.
  static void SetTypeAlias(const std::string& name, const std::string& replace);
  static void SetTypeAliasPrefix(const std::string& prefix, const std::string& replace);
  static void ClearTypeAlias();
  // "SetTypeAlias" and "SetTypeAliasPrefix" elements with a "Key" and a "Value".
  static void LoadAlias(const pugi::xml_document& doc);

  static void SetTypeToAttribute(pugi::xml_node e, const char* name, const Type& type);
  // `defaultType` for a missing attribute and for a name that nothing resolves.
  static const Type* GetTypeFromAttribute(const pugi::xml_node& e, const char* name, const Type* defaultType);
  static std::string EncodeTypeName(const Type& type);
  static const Type* DecodeTypeName(const std::string& name);
  static const Type* TryGetAliasType(const std::string& name);

 protected:
  virtual bool AcceptField(const Type& type, const FieldInfo& field) const;
  virtual bool AcceptProperty(const Type& type, const PropertyInfo& property) const;

  // `decleardType` is null where there is none.
  virtual void EncodeToXML(pugi::xml_node data_element, const Any& data, const Type* decleardType);
  virtual void EncodeToXMLElementFields(pugi::xml_node data_element, const Any& data);
  virtual void EncodeToXMLElementArray(pugi::xml_node data_element, const Any& array);
  virtual void EncodeToXMLElementMap(pugi::xml_node data_element, const Any& map);
  virtual void EncodeToXMLElementList(pugi::xml_node data_element, const Any& list);

  virtual Any DecodeFromXMLElementFields(const pugi::xml_node& data_element, const Type& type);
  virtual Any DecodeFromXMLElementArray(const pugi::xml_node& data_element, const Type& type);
  virtual Any DecodeFromXMLElementMap(const pugi::xml_node& data_element, const Type& type);
  virtual Any DecodeFromXMLElementList(const pugi::xml_node& data_element, const Type& type);

  const bool cloning;

 private:
  // The value of one member or entry: from a field converter, or from the element.
  Any DecodeMember(const pugi::xml_node& e, const Type& type, const Any& owner, const MemberInfo* field,
                   const Any& key);
  void DecodeChild(const pugi::xml_node& child, const Members& members, const Type& type, const Any& object);
  void Warn(const std::exception& error);
  Any CloneMap(const Any& map);
  Any CloneElements(const Any& list);
  Any CloneMembers(const Any& object);

  int32_t depth_ = 0;
  int64_t spare_cells_ = 0;  // array cells without an element that a document may still ask for
};

}  // namespace QuarnCore::Xml
