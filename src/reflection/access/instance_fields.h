#pragma once

#include <cstddef>
#include <iterator>

#include "reflection/type.h"

namespace QuarnCore::Reflection {

// The instance fields of a class in their order, then the inherited ones, nearest base first:
//   for (const FieldInfo& field : InstanceFieldsOf(type))
class InstanceFieldsOf {
 public:
  class Iterator {
   public:
    using value_type = FieldInfo;
    using difference_type = std::ptrdiff_t;

    Iterator() = default;
    explicit Iterator(const Type& type) : class_(&type) { PassOthers(); }

    const FieldInfo& operator*() const { return class_->OwnFields()[place_]; }
    Iterator& operator++() {
      ++place_;
      PassOthers();
      return *this;
    }
    Iterator operator++(int) {
      const Iterator before = *this;
      ++*this;
      return before;
    }
    bool operator==(std::default_sentinel_t) const { return !class_; }
    bool operator==(const Iterator&) const = default;

   private:
    // Goes on to the next instance field, unless it stands at one.
    void PassOthers() {
      for (; class_; class_ = class_->BaseType(), place_ = 0) {
        const auto fields = class_->OwnFields();
        while (place_ < fields.size() && fields[place_].IsStatic) ++place_;
        if (place_ < fields.size()) return;
      }
    }

    const Type* class_ = nullptr;  // none at the end
    size_t place_ = 0;
  };

  explicit InstanceFieldsOf(const Type& type) : type_(type) {}

  Iterator begin() const { return Iterator(type_); }
  std::default_sentinel_t end() const { return {}; }

 private:
  const Type& type_;
};

}  // namespace QuarnCore::Reflection
