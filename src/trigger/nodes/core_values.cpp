/*
 * Describes the four value families and their literals for reflection, and makes literal nodes.
 * Each family is described on top of its AbstractValueOf base and each literal on top of its
 * family, with one menu entry and sentence shared by the boolean, integer and real literals. The
 * Literal overloads choose the node by the type of the argument.
 */
#include "trigger/nodes/core_values.h"

#include "trigger/model/editor_marks.h"

namespace QuarnCore::EventTrigger {
namespace {

constexpr DescAttribute kLiteralMenu("值", "值");
constexpr SentenceAttribute kLiteralSentence("<c color='{COLOR_CONST}'>{Value}</c>");

}  // namespace

QUARN_DESCRIBE(BooleanValue) {
  d.Class("QuarnCore.EventTrigger.Data.BooleanValue", Base<AbstractValueOf<bool>>, DescAttribute("基础-布尔型"));
}

QUARN_DESCRIBE(IntegerValue) {
  d.Class("QuarnCore.EventTrigger.Data.IntegerValue", Base<AbstractValueOf<int32_t>>, DescAttribute("基础-整形"));
}

QUARN_DESCRIBE(RealValue) {
  d.Class("QuarnCore.EventTrigger.Data.RealValue", Base<AbstractValueOf<float>>, DescAttribute("基础-小数点型"));
}

QUARN_DESCRIBE(StringValue) {
  d.Class("QuarnCore.EventTrigger.Data.StringValue", Base<AbstractValueOf<SharedText>>, DescAttribute("基础-字符串"));
}

QUARN_DESCRIBE(BooleanValue::VALUE) {
  d.Class("QuarnCore.EventTrigger.Data.BooleanValue+VALUE", Base<BooleanValue>, kLiteralMenu, kLiteralSentence);
  QUARN_FIELD(Value, DescAttribute("值"));
}

QUARN_DESCRIBE(IntegerValue::VALUE) {
  d.Class("QuarnCore.EventTrigger.Data.IntegerValue+VALUE", Base<IntegerValue>, kLiteralMenu, kLiteralSentence);
  QUARN_FIELD(Value, DescAttribute("值"));
}

QUARN_DESCRIBE(RealValue::VALUE) {
  d.Class("QuarnCore.EventTrigger.Data.RealValue+VALUE", Base<RealValue>, kLiteralMenu, kLiteralSentence);
  QUARN_FIELD(Value, DescAttribute("值"));
}

QUARN_DESCRIBE(StringValue::VALUE) {
  // Has its own sentence instead of kLiteralSentence: CDATA keeps an angle bracket or ampersand in
  // the text from being read as markup.
  d.Class("QuarnCore.EventTrigger.Data.StringValue+VALUE", Base<StringValue>, kLiteralMenu,
          SentenceAttribute("<c color='{COLOR_CONST}'>\"<![CDATA[{Value}]]>\"</c>"));
  QUARN_FIELD(Value, DescAttribute("值"), LocalizationTextAttribute());
}

// The described name ends in NULL while the type is called NULL_, since NULL is a macro in C++.
QUARN_DESCRIBE(StringValue::NULL_) {
  d.Class("QuarnCore.EventTrigger.Data.StringValue+NULL", Base<StringValue>, DescAttribute("空", "值"),
          SentenceAttribute("<c color='{COLOR_CONST}'>NULL</c>"));
}

Ref<BooleanValue> Literal(bool value) {
  return New<BooleanValue::VALUE>(value);
}

Ref<IntegerValue> Literal(int32_t value) {
  return New<IntegerValue::VALUE>(value);
}

Ref<RealValue> Literal(float value) {
  return New<RealValue::VALUE>(value);
}

// Needed for string constants: without this overload a const char* would become a bool, because
// that standard conversion is preferred to the class conversion to SharedText.
Ref<StringValue> Literal(const char* value) {
  return Literal(SharedText(value));
}

Ref<StringValue> Literal(SharedText value) {
  return New<StringValue::VALUE>(std::move(value));
}

Ref<StringValue> NullString() {
  return New<StringValue::NULL_>();
}

}  // namespace QuarnCore::EventTrigger
