/*
 * Describes the window type, mode and state enums to the reflection system, listing their values
 * by name; a value that is added to an enum needs a line here too.
 */
#include "client/ui/pavo_types.h"

#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE_ENUM(PavoUIType) {
  d.Enum("PavoUIType");
  QUARN_VALUE(LOWEST);
  QUARN_VALUE(LOW);
  QUARN_VALUE(HUD);
  QUARN_VALUE(WINDOWS);
  QUARN_VALUE(TOP);
  QUARN_VALUE(POP);
  QUARN_VALUE(None);
}

QUARN_DESCRIBE_ENUM(PavoUIMode) {
  d.Enum("PavoUIMode");
  QUARN_VALUE(DoNothing);
  QUARN_VALUE(HideOtherOnly);
  QUARN_VALUE(HideOtherAndNeedBack);
}

QUARN_DESCRIBE_ENUM(PavoUIState) {
  d.Enum("PavoUIState");
  QUARN_VALUE(NONE);
  QUARN_VALUE(OPEN);
  QUARN_VALUE(HIDE);
  QUARN_VALUE(CLOSE);
}

}  // namespace QuarnCore::Client
