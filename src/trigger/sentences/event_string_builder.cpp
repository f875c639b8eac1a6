/*
 * Prints nodes and whole events as indented, coloured XML text and parses that text into
 * documents. Append hands a node to its ToFunctionText, which by default fills the sentence format
 * marked on its class, and operands are printed the same way in turn. Nested values are rendered
 * in a separate builder that starts at the same indentation, then added as finished text. Line
 * breaks write the indentation in advance, so a step back has to remove blanks that are already in
 * the text.
 */
#include "trigger/sentences/event_string_builder.h"

#include <vector>

#include "data/xml/xml_nodes.h"
#include "data/xml/xml_util.h"
#include "trigger/model/editor_marks.h"
#include "trigger/runtime/formula_helper.h"

namespace QuarnCore::EventTrigger {
namespace {

constexpr size_t kIndentWidth = 4;

std::string Coloured(std::string_view element, std::string_view colour, std::string_view text) {
  return FormatText("<{0} color='{1}'>{2}</{0}>", element, colour, text);
}

// The colour names come first because they stand for constants of the builder, not for fields of
// the node. Otherwise the field's value decides: a node prints its sentence, an operator its word,
// and the rest their plain text.
void AppendNamed(EventStringBuilder& sw, std::string_view name, const EventExternalizable& node) {
  if (name == "COLOR_KEYWORKD") return void(sw.Append(sw.COLOR_KEYWORKD));
  if (name == "COLOR_CONST") return void(sw.Append(sw.COLOR_CONST));
  if (name == "COLOR_COMMENT") return void(sw.Append(sw.COLOR_COMMENT));

  const Any value = Required(node.FindField(name)).GetValue(&node);
  if (Ref<EventExternalizable> operand; value.TryGet(operand)) {  // also none, of whatever kind
    sw.Append(EventStringBuilder::FunctionText(operand, &sw));
  } else if (const std::string_view word = Formula::FormulaHelper::OperatorWord(value); !word.empty()) {
    sw.Append(word);
  } else {
    sw.Append(value.ToString());
  }
}

// One list of an event under its heading, with `joint` between its nodes.
template <class Node>
void AppendSection(EventStringBuilder& sw, const NodeList<Node>& nodes, std::string_view heading,
                   std::string_view whenEmpty, std::string_view joint = {}) {
  // A missing list counts as an empty one; `whenEmpty` then replaces the heading too.
  if (!nodes || nodes->Count() == 0) return void(sw.Append(whenEmpty));
  sw.IndentBegin(Coloured("f", sw.COLOR_COMMENT, heading));
  for (const Ref<Node>& node : *nodes) {
    // The first node is recognised by its address in the list, so the loop variable has to stay a
    // reference.
    if (!joint.empty() && &node != nodes->begin()) sw.Append(Coloured("f", sw.COLOR_KEYWORKD, joint)).Append(" ");
    sw.AppendLine(node);
  }
  sw.IndentEnd();
}

}  // namespace

std::string FillFormat(std::string_view format, std::span<const std::string> texts) {
  const std::vector<TextArg> args(texts.begin(), texts.end());
  return FormatText(format, std::span(args));
}

void EventExternalizable::ToFunctionText(EventStringBuilder& sw) const {
  // A class without the mark prints nothing unless it overrides this.
  if (const auto* sentence = RuntimeType().FindMark<SentenceAttribute>()) sw.AppendSentence(sentence->Format, *this);
}

std::string EventExternalizable::ToString() const {
  try {
    // Goes through the document to get the sentence as text. If that fails, the error's message is
    // returned in its place, so a node that cannot be printed still gives a string.
    return Xml::XmlUtil::GetXmlNodeText(EventStringBuilder::FunctionDocument(*this)->document_element());
  } catch (const std::exception& error) {
    return error.what();
  }
}

EventStringBuilder::EventStringBuilder() : text_(New<std::string>()) {}

EventStringBuilder& EventStringBuilder::Append(const Piece& value) {
  if (value.node_) {
    value.node_->ToFunctionText(*this);
  } else {
    *text_ += value.text_ ? *value.text_ : Coloured("c", COLOR_CONST, "NULL");
  }
  return *this;
}

EventStringBuilder& EventStringBuilder::AppendLine() {
  // The blanks for the next line are written now, so the indentation has to be changed before the
  // break.
  text_->append("\n").append(indent_, ' ');
  return *this;
}

EventStringBuilder& EventStringBuilder::AppendKeyword(std::string_view word) {
  return Append(Coloured("c", COLOR_KEYWORKD, word));
}

EventStringBuilder& EventStringBuilder::AppendFormat(std::string_view format, std::initializer_list<Piece> args) {
  std::vector<std::string> texts;
  // Rendering at this builder's indentation keeps the later lines of a longer argument aligned.
  for (const Piece& arg : args) texts.push_back(FunctionText(arg, this));
  return Append(FillFormat(format, texts));
}

EventStringBuilder& EventStringBuilder::AppendSentence(std::string_view format, const EventExternalizable& node) {
  // Each round prints the text before a brace, then the named field, and drops both from `format`.
  // For "a {X} b" that is "a ", the field X, and " b" after the loop. Braces cannot be escaped
  // here.
  for (size_t open; (open = format.find('{')) != std::string_view::npos;) {
    const size_t close = format.find('}', open);
    Append(format.substr(0, open));
    AppendNamed(*this, format.substr(open + 1, close - open - 1), node);
    format.remove_prefix(close + 1);
  }
  return Append(format);
}

EventStringBuilder& EventStringBuilder::Indent(int32_t d) {
  // Widened first, because the smallest int32_t has no positive counterpart in 32 bits.
  size_t blanks = kIndentWidth * static_cast<size_t>(std::abs(int64_t{d}));
  if (d >= 0) {
    indent_ += blanks;
    return *this;
  }
  // Tested before the subtraction, as the unsigned indentation would wrap around.
  if (blanks > indent_) throw ArgumentOutOfRangeError("More indentation is taken back than was given");
  indent_ -= blanks;
  // After a break at indentation 8 the text ends in eight blanks; one step back leaves four, so a
  // closing brace lines up with its opening line. The loop stops at the first other character, so
  // printed words are kept.
  for (; blanks > 0 && text_->ends_with(' '); --blanks) text_->pop_back();
  return *this;
}

EventStringBuilder& EventStringBuilder::AppendBlock(const Piece& body) {
  // "{" still stands at the old column: IndentBegin raises the indentation first, but it shows
  // only from the next break.
  return AppendLine().IndentBegin("{").AppendLine(body).IndentEnd("}");
}

EventStringBuilder& EventStringBuilder::AppendForEach(FunctionRef<void()> forAction, FunctionRef<void()> doAction) {
  AppendKeyword("FOR IN").Append(" ");
  forAction();
  Append(" ").AppendKeyword("DO").AppendLine().IndentBegin("{");
  // Both callbacks have to print into this builder's text. The second should end with a line
  // break, because IndentEnd adds none before "}".
  doAction();
  return IndentEnd("}");
}

std::string EventStringBuilder::FunctionText(const Piece& value, const EventStringBuilder* src) {
  EventStringBuilder sw;
  // Takes over the indentation alone; the text of `src` is neither read nor changed.
  sw.indent_ = src ? src->indent_ : 0;
  return sw.Append(value).ToString();
}

Ref<pugi::xml_document> EventStringBuilder::FunctionDocument(const Piece& value) {
  // The added element gives the fragment the single root that XML requires.
  return Xml::XmlUtil::FromString("<doc>" + FunctionText(value) + "</doc>");
}

Ref<pugi::xml_document> EventStringBuilder::FunctionDocument(const IEventDataNode& node) {
  EventStringBuilder sw;
  sw.Append("<doc>");
  // Local variables have an empty substitute, so an event without them shows no trace of this
  // section, while the other three lists say that they are empty.
  AppendSection(sw, node.EventLocalVars(), "# 定义变量：", "");
  AppendSection(sw, node.EventTriggers(), "# 事件起因：", "(无起因)", "OR");
  AppendSection(sw, node.EventConditions(), "# 满足条件：", "(无条件)", "AND");
  AppendSection(sw, node.EventActions(), "# 执行动作：", "(无动作)");
  return Xml::XmlUtil::FromString(sw.Append("</doc>").ToString(), true);
}

}  // namespace QuarnCore::EventTrigger
