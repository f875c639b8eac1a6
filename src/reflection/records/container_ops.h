#pragma once

#include <initializer_list>
#include <span>

#include "reflection/records/slot_ops.h"

// Containers seen without their element types.
namespace QuarnCore {

namespace Detail {

// What the compiler knows of a list or array class.
struct ListCode {
  struct Cells {
    void* first;
    int32_t count;
  };
  const SlotOps* element;
  int32_t cellSize;
  int32_t rank;  // 0 for lists
  Cells (*cells)(void* list);
  void* (*grow)(void* list);                    // adds a default element; null for arrays
  const int32_t* (*lengths)(const void* list);  // null below two dimensions
  void* (*make)(const int32_t* lengths);
  void (*drop)(void* list);
};

struct MapCode {
  const SlotOps* key;
  const SlotOps* value;
  int32_t (*count)(const void* map);
  void (*visit)(const void* map, void* context, void (*each)(void* context, const void* key, const void* value));
  const void* (*find)(const void* map, const Any& key);
  void* (*place)(void* map, const Any& key, bool& added);  // the value's place, made when the key is new
  bool (*remove)(void* map, const Any& key);
  void (*clear)(void* map);
  void* (*make)(int32_t capacity);
  void (*drop)(void* map);
};

}  // namespace Detail

// Lists and arrays. An array of several dimensions counts its elements row by row: the last coordinate varies fastest.
class ListOps {
 public:
  // `element` narrows what a container of any objects takes.
  ListOps(const Type& self, const Detail::ListCode& code, const Type* element = nullptr)
      : self_(self), code_(code), element_(element) {}

  const Type& element() const { return element_ ? *element_ : code_.element->type(); }
  int32_t count(const void* list) const { return Cells(list).count; }
  Any get(const void* list, int32_t index) const { return code_.element->Get(At(list, index)); }
  void set(void* list, int32_t index, const Any& value) const;
  // A NotSupportedError for arrays.
  void add(void* list, const Any& value) const;
  bool grows() const { return code_.grow != nullptr; }

  // 0 for lists.
  int32_t rank() const { return code_.rank; }
  int32_t length(const void* list, int32_t dimension) const;

  // An array of `count` default elements; an empty list.
  Any create(int32_t count) const { return create({&count, 1}); }
  // An array with one length for each dimension; missing ones are 0.
  Any create(std::span<const int32_t> lengths) const;
  // An array of the same lengths; an empty list.
  Any createLike(const void* list) const;

 private:
  Detail::ListCode::Cells Cells(const void* list) const { return code_.cells(const_cast<void*>(list)); }
  void* At(const void* list, int32_t index) const;
  void CheckFits(const Any& value) const;

  const Type& self_;
  const Detail::ListCode& code_;
  const Type* element_;
};

class MapOps {
 public:
  MapOps(const Type& self, const Detail::MapCode& code, const Type* key = nullptr, const Type* value = nullptr)
      : self_(self), code_(code), key_(key), value_(value) {}

  const Type& key() const { return key_ ? *key_ : code_.key->type(); }
  const Type& value() const { return value_ ? *value_ : code_.value->type(); }
  int32_t count(const void* map) const { return code_.count(map); }
  bool contains(const void* map, const Any& key) const { return code_.find(map, key) != nullptr; }
  // None for an absent key.
  Any get(const void* map, const Any& key) const;
  // For an absent key the default of the map's values: none for texts and objects.
  Any getOrDefault(const void* map, const Any& key) const;
  void put(void* map, const Any& key, const Any& value) const;
  // A DuplicateKeyError for a present key.
  void add(void* map, const Any& key, const Any& value) const;
  // False when the key was absent.
  bool remove(void* map, const Any& key) const { return code_.remove(map, key); }
  void clear(void* map) const { code_.clear(map); }
  Any create(int32_t capacity) const;

  // Calls `each(key, value)` for every entry in the map's order.
  template <class F>
  void ForEach(const void* map, F&& each) const {
    struct Context {
      const Detail::MapCode& code;
      F& each;
    } context{code_, each};
    code_.visit(map, &context, [](void* it, const void* key, const void* value) {
      auto& [code, each] = *static_cast<Context*>(it);
      each(code.key->Get(key), code.value->Get(value));
    });
  }

 private:
  void CheckFits(const Any& key, const Any& value) const;

  const Type& self_;
  const Detail::MapCode& code_;
  const Type* key_;
  const Type* value_;
};

}  // namespace QuarnCore
