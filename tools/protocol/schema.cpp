#include "schema.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <set>
#include <sstream>
#include <string_view>

namespace ProtocolTool {
namespace {

constexpr std::string_view kScalars[] = {"Bool", "U8",  "S32",      "S64",      "F32",
                                         "F64",  "UTF", "DateTime", "TimeSpan", "Any"};
constexpr std::string_view kFieldMarks[] = {"key", "saved", "unsaved", "obsolete", "secret", "unwritten"};
constexpr std::string_view kClassMarks[] = {"stored", "stored-type", "stored-fields", "object",    "struct",
                                            "snap",   "nodefault",   "session",       "connector", "unmarked",
                                            "async",  "nodispatch",  "nospread",      "errormsg"};

template <class Range>
bool Contains(const Range& range, std::string_view item) {
  return std::find(std::begin(range), std::end(range), item) != std::end(range);
}

template <class Number>
bool IsNumber(std::string_view text) {
  Number value;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc() && end == text.data() + text.size() && isdigit(static_cast<unsigned char>(text.back()));
}

// Reads one line from left to right.
class Cursor {
 public:
  Cursor(std::string_view text, const std::string& where) : rest_(text), where_(where) { Skip(); }

  bool AtEnd() const { return rest_.empty(); }
  bool At(std::string_view token) const { return rest_.starts_with(token); }
  bool Take(std::string_view token) {
    if (!rest_.starts_with(token)) return false;
    rest_.remove_prefix(token.size());
    Skip();
    return true;
  }
  void Need(std::string_view token) {
    if (!Take(token)) Fail("expected '" + std::string(token) + "'");
  }
  std::string Name() {
    size_t n = 0;
    while (n < rest_.size() && (isalnum(static_cast<unsigned char>(rest_[n])) || rest_[n] == '_')) ++n;
    if (n == 0) Fail("expected a name");
    return Cut(n);
  }
  // Up to one of the characters, or to the end.
  std::string Until(std::string_view ends) {
    std::string word = Cut(std::min(rest_.find_first_of(ends), rest_.size()));
    while (!word.empty() && word.back() == ' ') word.pop_back();
    return word;
  }
  int32_t Number() {
    const std::string word = Until(" ;]");
    try {
      size_t used = 0;
      const int32_t value = std::stoi(word, &used);
      if (used == word.size()) return value;
    } catch (const std::exception&) {
    }
    Fail("'" + word + "' is no 32-bit number");
  }
  bool AtDigit() const { return !rest_.empty() && (isdigit(static_cast<unsigned char>(rest_[0])) || rest_[0] == '-'); }
  [[noreturn]] void Fail(const std::string& why) const {
    throw SchemaError(where_ + ": " + why + (rest_.empty() ? "" : " at '" + std::string(rest_.substr(0, 40)) + "'"));
  }

 private:
  std::string Cut(size_t n) {
    std::string word(rest_.substr(0, n));
    rest_.remove_prefix(n);
    Skip();
    return word;
  }
  void Skip() {
    while (rest_.starts_with(' ')) rest_.remove_prefix(1);
  }

  std::string_view rest_;
  const std::string& where_;
};

Kind ReadKind(Cursor& in) {
  Kind kind{in.Name(), {}};
  if (!in.Take("<")) return kind;
  do kind.args.push_back(ReadKind(in));
  while (in.Take(","));
  in.Need(">");
  return kind;
}

Field ReadField(Cursor& in) {
  Field field;
  field.name = in.Name();
  field.kind = ReadKind(in);
  if (in.Take("=")) field.start = in.Until(" ;}");
  while (!in.Take(";") && !in.At("}")) {
    std::string mark = in.Name();
    if (mark == "sync") {
      in.Need("(");
      mark = "sync " + in.Name();
      in.Need(")");
    } else if (!Contains(kFieldMarks, mark)) {
      in.Fail("unknown mark '" + mark + "' of " + field.name);
    }
    field.marks.push_back(mark);
  }
  return field;
}

void ReadEnum(const std::string& text, const std::string& where, Enum& out) {
  Cursor in(text, where);
  in.Need("enum");
  out.name = in.Name();
  out.serial = in.Take("[serial]");
  in.Need("{");
  while (!in.Take("}")) {
    std::string name = in.Name();
    out.values.emplace_back(std::move(name), in.Number());
    in.Take(";");
  }
}

}  // namespace

bool IsMessageBase(const std::string& name) {
  return name == "Request" || name == "Response" || name == "Notify";
}

std::string Field::StartLength() const {
  return start.starts_with("new(") ? start.substr(4, start.size() - 5) : "";
}

bool Class::Has(const std::string& mark) const {
  return Contains(marks, mark);
}

void Schema::Read(const std::string& file, const std::string& path) {
  std::ifstream stream(file);
  if (!stream) throw SchemaError(file + ": can't be read");
  Theme* theme = &themes_.emplace_back();
  theme->path = path;

  // A line that begins with four blanks belongs to the one before it.
  std::vector<std::pair<std::string, int>> lines;
  std::string line;
  for (int number = 1; std::getline(stream, line); ++number) {
    if (line.empty() || line[0] == '#') continue;
    if (line.starts_with("    ") && !lines.empty()) {
      lines.back().first += line.substr(3);
    } else {
      lines.emplace_back(line, number);
    }
  }

  Class* current = nullptr;
  for (const auto& [text, number] : lines) {
    const std::string where = file + ":" + std::to_string(number);
    if (text.starts_with("namespace ")) {
      theme->space = text.substr(10);
    } else if (text.starts_with("include ")) {
      theme->includes.push_back(text.substr(8));
    } else if (theme->space.empty()) {
      throw SchemaError(where + ": a namespace must come first");
    } else if (text.starts_with("  ")) {
      if (!current) throw SchemaError(where + ": nothing to belong to");
      ReadMember(text.substr(2), where, *current);
    } else if (text.starts_with("enum ")) {
      Enum* item = &all_enums_.emplace_back();
      item->theme = theme;
      ReadEnum(text, where, *item);
      if (!enums_.emplace(item->name, item).second) throw SchemaError(where + ": " + item->name + " is there already");
      theme->enums.push_back(item);
      current = nullptr;
    } else {
      current = &all_classes_.emplace_back();
      current->where = where;
      ReadClass(text, *theme, *current);
      if (!classes_.emplace(current->name, current).second) {
        throw SchemaError(where + ": " + current->name + " is there already");
      }
      theme->classes.push_back(current);
    }
  }
}

void Schema::ReadClass(const std::string& text, Theme& theme, Class& out) {
  Cursor in(text, out.where);
  out.theme = &theme;
  out.name = in.Name();
  if (in.AtDigit()) out.id = in.Number();
  if (in.Take(":")) out.base = in.Name();
  if (in.Take("->")) out.answer = in.Name();
  if (in.Take("[")) {
    while (!in.Take("]")) {
      out.marks.push_back(in.Until(" ]"));
      if (!Contains(kClassMarks, out.marks.back())) in.Fail("unknown mark '" + out.marks.back() + "'");
    }
  }
  if (in.Take("{")) {
    while (!in.Take("}")) out.fields.push_back(ReadField(in));
  }
  if (!in.AtEnd()) in.Fail("nothing more belongs here");
}

void Schema::ReadMember(const std::string& text, const std::string& where, Class& owner) {
  Cursor in(text, where);
  if (in.Take("+")) {
    owner.members.push_back(in.Until("\n"));
  } else if (in.Take("new(")) {
    auto& names = owner.constructors.emplace_back();
    do names.push_back(in.Name());
    while (in.Take(","));
    in.Need(")");
  } else {
    Code code;
    code.name = in.Name();
    in.Need("=");
    code.value = in.Number();
    in.Need("\"");
    code.text = in.Until("\"");
    in.Need("\"");
    owner.codes.push_back(std::move(code));
  }
}

const Class* Schema::FindClass(const std::string& name) const {
  const auto found = classes_.find(name);
  return found == classes_.end() ? nullptr : found->second;
}

const Enum* Schema::FindEnum(const std::string& name) const {
  const auto found = enums_.find(name);
  return found == enums_.end() ? nullptr : found->second;
}

std::vector<const Class*> Schema::Bases() const {
  std::set<std::string> names;
  for (const auto& [name, each] : classes_) names.insert(each->base);
  std::vector<const Class*> bases;
  for (const std::string& name : names) {
    if (const Class* found = FindClass(name)) bases.push_back(found);
  }
  return bases;
}

bool Schema::StartsFilled(const Class& each) const {
  const auto makes = [](const Field& field) { return field.start == "empty" || field.start.starts_with("new"); };
  const Class* base = FindClass(each.base);
  return std::any_of(each.fields.begin(), each.fields.end(), makes) || (base && StartsFilled(*base));
}

bool Schema::IsMessage(const Class& each) const {
  const Class* base = FindClass(each.base);
  return base ? IsMessage(*base) : IsMessageBase(each.base);
}

const Field* Schema::FindField(const Class& owner, const std::string& name) const {
  const auto own = std::ranges::find(owner.fields, name, &Field::name);
  return own == owner.fields.end() ? FindInherited(owner, name) : &*own;
}

const Field* Schema::FindInherited(const Class& owner, const std::string& name) const {
  static const Field kCode{"s2c_code", {"S32", {}}, "200", {}};
  if (owner.base == "Response" && name == kCode.name) return &kCode;
  const Class* base = FindClass(owner.base);
  return base ? FindField(*base, name) : nullptr;
}

const Class* Schema::FindWithoutId(const Kind& kind) const {
  const Class* named = FindClass(kind.name);
  if (named && !named->id) return named;
  for (const Kind& arg : kind.args) {
    if (const Class* found = FindWithoutId(arg)) return found;
  }
  return nullptr;
}

void Schema::CheckKind(const Class& owner, const Kind& kind) const {
  const size_t wanted = kind.name == "Map" ? 2 : kind.name == "List" || kind.name == "Array" ? 1 : 0;
  const bool known = wanted || Contains(kScalars, kind.name) || FindEnum(kind.name) || FindClass(kind.name) ||
                     IsMessageBase(kind.name);
  if (!known || kind.args.size() != wanted) throw SchemaError(owner.where + ": unknown kind '" + kind.name + "'");
  for (const Kind& arg : kind.args) CheckKind(owner, arg);
}

bool Schema::CanStart(const Field& field) const {
  const std::string& kind = field.kind.name;
  const std::string_view start = field.start;
  if (start.empty()) return true;
  if (kind == "Bool") return start == "true" || start == "false";
  if (kind == "U8") return IsNumber<uint8_t>(start);
  if (kind == "S32") return IsNumber<int32_t>(start);
  if (kind == "S64") return IsNumber<int64_t>(start);
  if (kind == "F32" || kind == "F64") return IsNumber<double>(start);
  if (kind == "UTF")
    return start.starts_with('"') && start.find_first_of("\"\\", 1) == start.size() - 1 && start.ends_with('"');
  if (kind == "Array" && start.starts_with("new(") && start.ends_with(')'))
    return IsNumber<uint16_t>(field.StartLength());
  if (!field.kind.args.empty()) return start == "empty";
  return FindClass(kind) && start == "new";
}

void Schema::Check() const {
  std::map<int32_t, const Class*> ids;
  std::set<std::string> seen;
  for (const Theme& theme : themes_) {
    for (const Class* each : theme.classes) {
      const auto fail = [&](const std::string& why) {
        throw SchemaError(each->where + ": " + each->name + ": " + why);
      };
      if (each->id) {
        if (*each->id <= 0) fail("an id is a positive number");
        const auto [place, added] = ids.emplace(*each->id, each);
        if (!added) fail("has the id of " + place->second->name);
      }
      if (!each->base.empty() && !IsMessageBase(each->base)) {
        const Class* base = FindClass(each->base);
        if (!base) fail("no class " + each->base + " to derive from");
        if (base->theme == &theme && !seen.count(each->base)) fail("its base " + each->base + " must stand before it");
      }
      if (!each->answer.empty() && !FindClass(each->answer)) fail("no class " + each->answer + " answers it");
      for (const Field& field : each->fields) {
        CheckKind(*each, field.kind);
        if (!CanStart(field)) fail(field.name + " can't start as " + field.start);
        if (FindField(*each, field.name) != &field || FindInherited(*each, field.name)) {
          fail("has a field " + field.name + " already");
        }
      }
      for (const Class* part = each->id ? each : nullptr; part; part = FindClass(part->base)) {
        for (const Field& field : part->fields) {
          const Class* lost = Contains(field.marks, "unwritten") ? nullptr : FindWithoutId(field.kind);
          if (lost) fail(field.name + " can't travel, as " + lost->name + " has no id");
        }
      }
      for (const auto& constructor : each->constructors) {
        for (const std::string& name : constructor) {
          if (!FindField(*each, name)) fail("has no field " + name);
        }
      }
      seen.insert(each->name);
    }
  }
}

}  // namespace ProtocolTool
