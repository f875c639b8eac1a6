#pragma once

#include <concepts>
#include <type_traits>
#include <typeinfo>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/nesting.h"
#include "io/registry/type_codec.h"

namespace QuarnCore::IO {

template <class T>
inline constexpr bool IsRef = false;
template <class T>
inline constexpr bool IsRef<Ref<T>> = true;

// Full copies of messages, records and the containers that hold them. An object is copied by its codec, or by a write
// and a read when it writes itself. Texts, numbers and map keys are shared or copied as values; none stays none.
// Containers inside containers are copied at every level.
struct CloneUtils {
  // The copy of any object: "Can Not Clone Type : " for one that has no codec and doesn't write itself.
  static Ref<Object> CloneObject(const IExternalizableFactory& factory, const Object* src);
  static bool TryClone(const IExternalizableFactory& factory, const Ref<Object>& src, Ref<Object>& value) {
    value = CloneObject(factory, src.get());
    return value != nullptr;
  }
  template <class T>
  static Ref<T> Clone(const IExternalizableFactory& factory, const Ref<T>& src) {
    if constexpr (std::derived_from<T, Object>) {
      return StaticCast<T>(CloneObject(factory, src.get()));
    } else {
      return As<T>(CloneObject(factory, dynamic_cast<const Object*>(src.get())));
    }
  }
  template <class T>
  static Ref<T> Clone(const Ref<T>& src, const IExternalizableFactory& factory) {
    return Clone(factory, src);
  }

  template <class T>
  static Ref<Array<T>> CloneArray(const IExternalizableFactory& factory, const Ref<Array<T>>& src) {
    if (!src) return nullptr;
    auto copy = New<Array<T>>(*src);
    if constexpr (!IsValue<T>) {
      for (T& item : *copy) item = CloneValue(factory, item);
    }
    return copy;
  }
  template <class T>
  static Ref<ArrayList<T>> CloneList(const IExternalizableFactory& factory, const Ref<ArrayList<T>>& src) {
    if (!src) return nullptr;
    if constexpr (IsValue<T>) {
      return New<ArrayList<T>>(*src);
    } else {
      auto copy = New<ArrayList<T>>(src->Count());
      AddClones(factory, src->begin(), src->end(), *copy);
      return copy;
    }
  }
  template <class K, class V, class C>
  static Ref<HashMap<K, V, C>> CloneMap(const IExternalizableFactory& factory, const Ref<HashMap<K, V, C>>& src) {
    if (!src) return nullptr;
    auto copy = New<HashMap<K, V, C>>(*src);
    if constexpr (!IsValue<V>) {
      for (auto& entry : *copy) entry.Value = CloneValue(factory, entry.Value);
    }
    return copy;
  }
  static Ref<Array<uint8_t>> CloneBytes(const IExternalizableFactory& factory, const Ref<Array<uint8_t>>& bytes) {
    return CloneArray(factory, bytes);
  }

  // A value of any shape. An object that is neither a message nor a record is copied by its own `Clone` if it has one,
  // else field by field with its references shared.
  static Any CloneAny(const IExternalizableFactory& factory, const Any& src);

  // What a field, element or map value becomes in a copy.
  template <class T>
  static T CloneValue(const IExternalizableFactory&, const T& src) {
    return src;
  }
  template <class T>
  static Ref<T> CloneValue(const IExternalizableFactory& factory, const Ref<T>& src) {
    if constexpr (std::derived_from<T, ISerializable>) {
      return Clone(factory, src);
    } else {
      return CloneAny(factory, Any(src)).template As<Ref<T>>();
    }
  }
  template <class T>
  static Ref<Array<T>> CloneValue(const IExternalizableFactory& factory, const Ref<Array<T>>& src) {
    return CloneArray(factory, src);
  }
  template <class T>
  static Ref<ArrayList<T>> CloneValue(const IExternalizableFactory& factory, const Ref<ArrayList<T>>& src) {
    return CloneList(factory, src);
  }
  template <class K, class V, class C>
  static Ref<HashMap<K, V, C>> CloneValue(const IExternalizableFactory& factory, const Ref<HashMap<K, V, C>>& src) {
    return CloneMap(factory, src);
  }
  static Any CloneValue(const IExternalizableFactory& factory, const Any& src) { return CloneAny(factory, src); }

  static bool IsValueType(const Type& type) { return type.IsValueType() || type.IsString(); }

  // The write-and-read copy. Without a codec, or with one of an object that writes itself, the hooks run too.
  static Ref<Object> CloneThroughStream(const IExternalizableFactory& factory, const TypeCodec* codec,
                                        const Object& src);

 private:
  // Copies nest as deep as the objects do; the registry's limit keeps that from ending the process.
  struct CloneLevel : NestingLevel<IOError> {
    explicit CloneLevel(const IExternalizableFactory& factory);
  };

  template <class T>
  static void AddClones(const IExternalizableFactory& factory, const T* item, const T* end, ArrayList<T>& copy) {
    for (; item != end; ++item) copy.Add(CloneValue(factory, *item));
  }
  // Neighbours of one class share the search for their codec.
  template <std::derived_from<ISerializable> T>
  static void AddClones(const IExternalizableFactory& factory, const Ref<T>* item, const Ref<T>* end,
                        ArrayList<Ref<T>>& copy) {
    while (item != end) {
      const TypeCodec* codec = *item ? factory.GetCodec((*item)->RuntimeType()) : nullptr;
      if (!codec || !codec->DoClone) {
        copy.Add(Clone(factory, *item++));
        continue;
      }
      const std::type_info* kind = &typeid(**item);
      const CloneLevel level(factory);
      do {
        copy.Add(StaticCast<T>(codec->DoClone(factory, **item)));
      } while (++item != end && *item && &typeid(**item) == kind);
    }
  }

  template <class T>
  static constexpr bool IsValue = !IsRef<T> && !std::same_as<T, Any>;
};

}  // namespace QuarnCore::IO
