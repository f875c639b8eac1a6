/*
 * Keeps a possibly missing text behind one shared reference and passes that reference through an
 * Any, typed there as std::string.
 */
#include "trigger/model/shared_text.h"

namespace QuarnCore {

using EventTrigger::SharedText;

SharedText::SharedText(std::string text) : text_(New<std::string>(std::move(text))) {}

SharedText::SharedText(const Text& text) : text_(text ? New<std::string>(*text) : nullptr) {}

Any AnyTraits<SharedText>::Put(SharedText value) {
  return Any(TypeOf<std::string>(), std::move(value.text_));
}

bool AnyTraits<SharedText>::Take(const Any& any, SharedText& out) {
  // An empty Any passes; one that holds another type is refused, with out untouched.
  if (any && any.GetType() != &TypeOf<std::string>()) return false;
  out.text_ = StaticCast<std::string>(any.Pointer());
  return true;
}

}  // namespace QuarnCore
