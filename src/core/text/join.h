#pragma once

#include <concepts>
#include <iterator>
#include <string>
#include <string_view>

#include "core/text/text_arg.h"

// One text from the elements of a collection. The collection may be a reference to one; none gives an empty text.
// Every element is written as prefix, its text, the separator unless it is the last, suffix.
namespace QuarnCore::CUtils {

template <class T>
concept TextOfElement = !std::convertible_to<T, std::string_view>;

template <class List, TextOfElement ToString>
std::string ListToString(const List& list, const ToString& tostring, std::string_view split,
                         std::string_view prefix = {}, std::string_view suffix = {}) {
  if constexpr (requires { *list; }) {
    return list ? ListToString(*list, tostring, split, prefix, suffix) : std::string();
  } else {
    std::string text;
    auto element = std::begin(list);
    for (auto end = std::end(list); element != end;) {
      text.append(prefix).append(tostring(*element));
      if (++element != end) text += split;
      text += suffix;
    }
    return text;
  }
}

template <class List>
std::string ListToString(const List& list, std::string_view split, std::string_view prefix = {},
                         std::string_view suffix = {}) {
  return ListToString(
      list, [](const auto& element) { return TextArg(element).ToString(); }, split, prefix, suffix);
}

template <class Array, class... Rest>
std::string ArrayToString(const Array& list, const Rest&... rest) {
  return ListToString(list, rest...);
}

// `tostring(key, value)` gives the whole entry. Here the separator follows the suffix.
template <class Map, TextOfElement ToString>
std::string MapToString(const Map& list, const ToString& tostring, std::string_view /*kv_split*/,
                        std::string_view line_split, std::string_view prefix = {}, std::string_view suffix = {}) {
  if constexpr (requires { *list; }) {
    return list ? MapToString(*list, tostring, {}, line_split, prefix, suffix) : std::string();
  } else {
    std::string text;
    bool first = true;
    for (const auto& entry : list) {
      if (!first) text += line_split;
      first = false;
      text.append(prefix).append(tostring(entry.Key, entry.Value)).append(suffix);
    }
    return text;
  }
}

template <class Map>
std::string MapToString(const Map& list, std::string_view kv_split, std::string_view line_split,
                        std::string_view prefix = {}, std::string_view suffix = {}) {
  auto entry = [kv_split](const auto& key, const auto& value) {
    return TextArg(key).ToString().append(kv_split) + TextArg(value).ToString();
  };
  return MapToString(list, entry, kv_split, line_split, prefix, suffix);
}

}  // namespace QuarnCore::CUtils
