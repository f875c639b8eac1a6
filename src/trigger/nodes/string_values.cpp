/*
 * Text-valued nodes that convert an integer, a boolean or a real to text, and that join or format
 * several texts. The nodes with several parts are put together from two layers. The lower one
 * stores the parts and gives them out through Parts(); the upper one is a template over it that
 * evaluates them in order and either appends them or fills them into a format. AddStringValues
 * puts the concrete nodes into the module.
 */
#include <array>
#include <span>
#include <vector>

#include "core/text/number_text.h"
#include "trigger/nodes/catalogue.h"
#include "trigger/nodes/conversions.h"
#include "trigger/sentences/event_string_builder.h"

namespace QuarnCore::EventTrigger {
namespace {

// ---- From other kinds ----

template <class From>
struct ToStringOf : Conversion<StringValue, From> {
  using Conversion<StringValue, From>::Conversion;
  static constexpr std::string_view kSentence = "({Value})转换为字符串";

  SharedText GetValue(EventExecutor& api, const IEventArguments& args) const override {
    return ToText(this->Value->GetValue(api, args));
  }
};

struct IntegerToString final : ToStringOf<IntegerValue> {
  IntegerToString() : ToStringOf(Literal(1)) {}
  QUARN_NODE(IntegerToString) { DescribeConversion(d, "整形转换为字符串", kSentence); }
};

struct BooleanToString final : ToStringOf<BooleanValue> {
  BooleanToString() : ToStringOf(Literal(false)) {}
  QUARN_NODE(BooleanToString) { DescribeConversion(d, "Bool转换为字符串", kSentence); }
};

struct RealToString final : ToStringOf<RealValue> {
  RealToString() : ToStringOf(Literal(1.0f)) {}
  QUARN_NODE(RealToString) { DescribeConversion(d, "小数转换为字符串", kSentence); }
};

// ---- From several texts: four fields, or a list. A text that is none counts as empty. ----

using StringParts = std::span<const Ref<StringValue>>;

struct FourParts : StringValue {
  Ref<StringValue> str0 = Literal("");
  Ref<StringValue> str1 = Literal("");
  Ref<StringValue> str2 = Literal("");
  Ref<StringValue> str3 = Literal("");

  // A new array of references, so a loop over it works on its own copies while the fields stay as
  // they are.
  std::array<Ref<StringValue>, 4> Parts() const { return {str0, str1, str2, str3}; }
  static void DescribeParts(NodeBuilder& d) {
    d.Field("str0", &FourParts::str0, "串0");
    d.Field("str1", &FourParts::str1, "串1");
    d.Field("str2", &FourParts::str2, "串2");
    d.Field("str3", &FourParts::str3, "串3");
  }
};

struct ListedParts : StringValue {
  NodeList<StringValue> array = NewList<StringValue>();

  // The span points into the list that the field holds: it must not be kept past a change or
  // replacement of that list.
  StringParts Parts() const { return {array->begin(), array->end()}; }
  static void DescribeParts(NodeBuilder& d, const char* label) {
    d.Field("array", &ListedParts::array, label, ListAttribute(Types<StringValue>));
  }
};

// Parts() is reached through this-> because the base depends on the template parameter.
template <class WithParts>
struct Concatenation : WithParts {
  void ToFunctionText(EventStringBuilder& sw) const override {
    for (const Ref<StringValue>& part : this->Parts()) sw.Append(part);
  }
  SharedText GetValue(EventExecutor& api, const IEventArguments& args) const override {
    std::string text;
    // Nothing is put between the parts: "a", "" and "b" give "ab", and an empty list gives an
    // empty text.
    for (const Ref<StringValue>& part : this->Parts()) text += part->GetValue(api, args).View();
    return text;
  }
};

template <class WithParts>
struct Formatting : WithParts {
  Text FormatString;

  explicit Formatting(const char* initial) : FormatString(initial) {}
  // The parts bring mark-up of their own, so only what lies between them is quoted.
  void ToFunctionText(EventStringBuilder& sw) const override {
    std::vector<std::string> texts;
    // Each part ends the quoted section before itself and opens a new one behind itself. With the
    // format {0}-{1} the dash alone is quoted, between two empty sections at the ends.
    for (const Ref<StringValue>& part : this->Parts())
      texts.push_back("]]>" + sw.FunctionText(part, &sw) + "<![CDATA[");
    sw.Append("<![CDATA[" + FillFormat(ViewOf(FormatString), texts) + "]]>");
  }
  SharedText GetValue(EventExecutor& api, const IEventArguments& args) const override {
    std::vector<std::string> texts;
    // The view belongs to a temporary text that ends with this statement, so its characters are
    // copied into a string.
    for (const Ref<StringValue>& part : this->Parts()) texts.emplace_back(part->GetValue(api, args).View());
    // Checked after the parts are evaluated, so an error in a part comes before this one.
    if (!FormatString) throw ArgumentNullError("Value cannot be null: FormatString");
    return FillFormat(*FormatString, texts);
  }
};

struct StringConcat final : Concatenation<FourParts> {
  QUARN_NODE(StringConcat) {
    d.Nested("字符串拼接", "字符串方法");
    DescribeParts(d);
  }
};

struct StringConcatArray final : Concatenation<ListedParts> {
  QUARN_NODE(StringConcatArray) {
    d.Nested("字符串拼接（组）", "字符串方法");
    DescribeParts(d, "串0");
  }
};

struct StringFormat4 final : Formatting<FourParts> {
  StringFormat4() : Formatting("{0}{1}{2}{3}") {}
  QUARN_NODE(StringFormat4) {
    d.Nested("字符串格式化", "字符串方法");
    QUARN_FIELD(FormatString, "格式化文本(最多4个参数)", LocalizationTextAttribute());
    DescribeParts(d);
  }
};

struct StringFormatArray final : Formatting<ListedParts> {
  // The initial format names the first element of the list alone; each further one needs a
  // placeholder.
  StringFormatArray() : Formatting("{0}") {}
  QUARN_NODE(StringFormatArray) {
    d.Nested("字符串格式化（组）", "字符串方法");
    QUARN_FIELD(FormatString, "格式化文本", LocalizationTextAttribute());
    DescribeParts(d, "参数");
  }
};

}  // namespace

void AddStringValues(Module& module) {
  AddNodes<IntegerToString, BooleanToString, RealToString>(module);
  AddNodes<StringConcat, StringConcatArray, StringFormat4, StringFormatArray>(module);
}

}  // namespace QuarnCore::EventTrigger
