#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "core/function_ref.h"
#include "core/text/text_arg.h"
#include "trigger/model/node_bases.h"

namespace pugi {
class xml_document;
}

namespace QuarnCore::EventTrigger {

// FormatText with a list of texts.
std::string FillFormat(std::string_view format, std::span<const std::string> texts);

// Collects the sentences of nodes, so that an event reads like a small program. The text is an XML fragment: colours
// are elements, and what a node prints must be well-formed.
class EventStringBuilder {
 public:
  static constexpr std::string_view COLOR_KEYWORKD = "FF0000FF";
  static constexpr std::string_view COLOR_CONST = "FFFF0000";
  static constexpr std::string_view COLOR_COMMENT = "FF008000";

  // What can be printed: a node as its sentence, none as a coloured "NULL", anything else as its text.
  class Piece {
   public:
    Piece(std::nullptr_t) {}
    Piece(const EventExternalizable& node) : node_(&node) {}
    template <std::derived_from<EventExternalizable> Node>
    Piece(const Ref<Node>& node) : node_(node.get()) {}
    template <class T>
    requires(std::constructible_from<TextArg, const T&> && !std::derived_from<T, EventExternalizable>)
        Piece(const T& value)
        : text_(TextOf(value)) {}

   private:
    friend class EventStringBuilder;
    static Text TextOf(const TextArg& value) { return value.IsNone() ? Text() : value.ToString(); }

    const EventExternalizable* node_ = nullptr;
    Text text_;
  };

  // A copy writes into the same text, with an indentation of its own.
  EventStringBuilder();

  const std::string& ToString() const { return *text_; }

  EventStringBuilder& Append(const Piece& value);
  EventStringBuilder& operator+(const Piece& value) { return Append(value); }
  // A line break and the indentation.
  EventStringBuilder& AppendLine();
  EventStringBuilder& AppendLine(const Piece& value) { return Append(value).AppendLine(); }
  template <class Node>
  EventStringBuilder& AppendLine(const NodeList<Node>& nodes) {
    for (const Ref<Node>& node : *nodes) AppendLine(node);
    return *this;
  }
  EventStringBuilder& AppendKeyword(std::string_view word);
  // "{0}", "{1}" ... stand for the arguments.
  EventStringBuilder& AppendFormat(std::string_view format, std::initializer_list<Piece> args = {});
  // The same with the fields of a node, in the form of a SentenceAttribute.
  EventStringBuilder& AppendSentence(std::string_view format, const EventExternalizable& node);

  // By four blanks for each step. Going back also takes them from the end of the text.
  EventStringBuilder& Indent(int32_t d);
  EventStringBuilder& IndentBegin(std::string_view txt = {}) { return Indent(1).AppendLine(txt); }
  EventStringBuilder& IndentEnd(std::string_view txt = {}) { return Indent(-1).Append(txt); }
  // On a new line: the node between braces.
  EventStringBuilder& AppendBlock(const Piece& body);
  // "FOR IN", what the first prints, "DO", and between braces what the second prints.
  EventStringBuilder& AppendForEach(FunctionRef<void()> forAction, FunctionRef<void()> doAction);

  // What the value prints at the indentation of `src`.
  static std::string FunctionText(const Piece& value, const EventStringBuilder* src = nullptr);
  // The same as a document, without texts of white space alone. An XmlError where it is not well-formed.
  static Ref<pugi::xml_document> FunctionDocument(const Piece& value);
  // A whole event, with a heading for each of its lists.
  static Ref<pugi::xml_document> FunctionDocument(const IEventDataNode& node);

 private:
  Ref<std::string> text_;
  size_t indent_ = 0;
};

}  // namespace QuarnCore::EventTrigger
