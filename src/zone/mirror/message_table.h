#pragma once

#include <functional>
#include <initializer_list>
#include <vector>

#include "core/collections/hash_map.h"
#include "net/framed/net_message.h"

namespace QuarnCore::Game3D::Slave {

// Which operation of a Receiver takes which class of message. The first row that fits counts, also for derived classes.
template <class Receiver>
class MessageTable {
 public:
  using Message = Ref<Protocol::IMessage>;

  // Made from a method that takes the message, or its Ref when it keeps it.
  struct Row {
    template <class M>
    Row(void (Receiver::*method)(const M&))
        : type(&TypeOf<M>()), apply([method](Receiver& receiver, const Message& message) {
            if constexpr (kIsRef<M>) {
              (receiver.*method)(StaticCast<typename M::element_type>(message));
            } else {
              (receiver.*method)(static_cast<const M&>(*message));
            }
          }) {}

    const Type* type;
    std::function<void(Receiver&, const Message&)> apply;
  };

  MessageTable(std::initializer_list<Row> rows) : rows_(rows) {
    for (size_t place = 0; place < rows_.size(); ++place) places_.TryAdd(rows_[place].type, place);
  }

  // A message that no row fits is ignored.
  void Apply(Receiver& receiver, const Message& message) const {
    size_t first = rows_.size();
    for (const Type* type = &message->RuntimeType(); type; type = type->BaseType()) {
      if (const size_t* place = places_.Find(type)) first = std::min(first, *place);
    }
    if (first < rows_.size()) rows_[first].apply(receiver, message);
  }

 private:
  const std::vector<Row> rows_;
  HashMap<const Type*, size_t> places_;
};

}  // namespace QuarnCore::Game3D::Slave
