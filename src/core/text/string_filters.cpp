/*
 * Sorts the pieces of a pattern list by their sign into include and exclude expressions and tests
 * texts against them. The constructor compiles them all, and Accept reads the two lists without
 * changing them.
 */
#include "core/text/string_filters.h"

#include <algorithm>

#include "core/text/pattern.h"
#include "core/text/text_utils.h"

namespace QuarnCore {

// The line breaks at both ends are what Usage trims away.
constexpr std::string_view StringFilters::USAGE =
    "\r\n"
    "格式：\r\n"
    "  匹配项1;匹配项2;...匹配项N;\r\n"
    "匹配项：\r\n"
    "  (前缀)(正则表达式)(后缀)(分隔符)\r\n"
    "前缀：\r\n"
    "  + 代表包含(默认)\r\n"
    "  比如： +\\.png$ (包含.png后缀的文件)\r\n"
    "  - 代表排除\r\n"
    "  比如： -\\.bmp$ (排除.bmp后缀的文件)\r\n"
    "后缀：\r\n"
    "  / 表示是个目录 (只在文件系统启效)\r\n"
    "  比如： -\\.svn$/ (排除所有.svn目录)\r\n"
    "分隔符：\r\n"
    "  ; 分割匹配项\r\n"
    "  比如： +\\.png$;+\\.jpg$;-\\.bmp$;-\\.svn$/; (只匹配.png和.jpg，并排除.bmp和.svn目录)\r\n"
    "注意：\r\n"
    "  排除项比包含项优先级更高\r\n"
    "  比如： +data/;-\\.bmp$; (包含所有data目录，并且排除所有.bmp文件)\r\n";

StringFilters::StringFilters(std::string_view pattern) {
  for (std::string_view piece : CUtils::Split(pattern, ';')) {
    // An empty piece must not reach filters_add, where a single entry makes Accept demand an
    // include match.
    if (piece.empty()) {
      continue;
    }
    // The list is chosen before the sign is removed, as both look at the first character.
    Patterns& filters = piece[0] == '-' ? filters_dec : filters_add;
    if (piece[0] == '-' || piece[0] == '+') {
      piece.remove_prefix(1);
    }
    filters.push_back(std::make_shared<const Pattern>(piece));
  }
}

bool StringFilters::Accept(std::string_view text) const {
  auto matches = [text](const auto& pattern) { return pattern->Matches(text); };
  // With "+\.png$;-^tmp", "a.png" passes, but "tmp.png" and "a.txt" do not. With "-^tmp" alone,
  // "a.txt" passes.
  return std::none_of(filters_dec.begin(), filters_dec.end(), matches) &&
         (filters_add.empty() || std::any_of(filters_add.begin(), filters_add.end(), matches));
}

std::string StringFilters::Usage() {
  return std::string(CUtils::Trim(USAGE));
}

}  // namespace QuarnCore
