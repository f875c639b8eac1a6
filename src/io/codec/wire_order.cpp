#include "io/codec/wire_order.h"

#include <algorithm>

#include "io/codec/wire.h"

namespace QuarnCore::IO {

void Detail::CheckWireOrder(std::initializer_list<OrderedField> order, const FieldInfo& field) {
  const auto refuse = [&](const char* why) {
    throw InvalidOperationError("The WireOrder of " + field.DeclaringType->FullName() + " " + why + " " +
                                std::string(field.Name));
  };
  if (field.IsStatic) return;
  const auto named = std::ranges::count(order, field.Offset, &OrderedField::offset);
  if (field.Get<Mark::NotWrittenType>() || field.Get<WireAs::Nothing>()) {
    if (named > 0) refuse("names the unwritten field");
    return;
  }
  if (named != 1) refuse(named == 0 ? "leaves out the field" : "repeats the field");
  const std::type_info* form = std::ranges::find(order, field.Offset, &OrderedField::offset)->form;
  const WireForm* marked = field.Get<WireForm>();
  if (marked && (!form || *form != typeid(*marked))) refuse("must repeat with In() the form of the field");
}

}  // namespace QuarnCore::IO
