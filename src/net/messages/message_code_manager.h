#pragma once

#include <atomic>

#include "core/collections/hash_map.h"
#include "io/registry/type_codec.h"
#include "net/messages/message.h"
#include "net/messages/message_code_attribute.h"

namespace QuarnCore {
class Properties;
}

namespace QuarnCore::Protocol {

// Which text a code has for a response class: the texts declared on the class and its bases, the root's first, or those
// loaded in their place. Any thread reads them, also while texts are loaded or another manager takes over.
class MessageCodeManager {
 public:
  struct ErrorCode {
    int32_t Code = 0;
    const MessageCodeAttribute* CodeAttribute = nullptr;
    std::vector<const FieldInfo*> ArgsField;  // those that the attribute names, in its order
    std::string Message;

    ErrorCode(const Type& ownerType, int32_t code, const MessageCodeAttribute& attribute);
    const std::string& GetCodeMessage() const { return Message; }
    void Load(std::string text) { Message = std::move(text); }
    const std::string& Save() const { return Message; }
    // The message with the response's values in it.
    std::string GetCodeMessage(const Response& response) const;
  };

  // Classes share the codes they inherit, and the whole map when they add none.
  using Codes = HashMap<int32_t, Ref<const ErrorCode>>;

  struct ResponseErrorCodes {
    std::string_view FullName;  // of the type's record
    Ref<const Codes> error_codes;

    // None for a code that has no text.
    Text GetCodeMessage(int32_t code) const;
    Text GetCodeMessage(const Response& response) const;
  };

  // Gathers the codes of every type of the factory and becomes the manager in force.
  explicit MessageCodeManager(const IO::ISerializerFactory& factory);

  // The manager in force; an InvalidOperationError before there is one.
  static MessageCodeManager Instance();

  // The one it was built from, which its maker keeps.
  const IO::ISerializerFactory& Factory() const { return *tables_->load()->factory; }

  // Takes texts from a resource with lines of the form "Full.Class.Name:code = text". Nothing changes when there is no
  // such resource. `Save` writes all texts in that form.
  void Load(const std::string& path);
  void Save(const std::string& path) const;

  // The text as it is declared or loaded. None for a code that the class does not have, empty for a class that isn't
  // registered.
  Text GetCodeMessage(const Response& response) const;
  Text GetCodeMessage(const Type& type, int32_t code) const;
  // Only here may a class that isn't registered have loaded texts.
  Text GetCodeMessage(std::string_view typeName, int32_t code) const;

 private:
  // Never changed once published.
  struct Tables {
    const IO::ISerializerFactory* factory = nullptr;
    HashMap<std::string_view, ResponseErrorCodes> type_codes;
    Ref<const Properties> text_codes;
  };
  using Published = std::atomic<std::shared_ptr<const Tables>>;

  explicit MessageCodeManager(std::shared_ptr<Published> tables) : tables_(std::move(tables)) {}

  std::shared_ptr<Published> tables_;

  static std::atomic<std::shared_ptr<Published>> in_force_;
};

}  // namespace QuarnCore::Protocol
