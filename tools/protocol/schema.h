#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

// The protocol's model as the schema files write it (src/protocol/schema/README.md gives the notation).
namespace ProtocolTool {

struct Kind {
  std::string name;        // "S32", "List", the name of a class or enumeration
  std::vector<Kind> args;  // of List, Array and Map
};

struct Field {
  std::string name;
  Kind kind;
  std::string start;  // "", "empty", "new", "new(7)", a number, "true" or a quoted text
  std::vector<std::string> marks;

  // What stands in the brackets of "new(7)"; empty for other starts.
  std::string StartLength() const;
};

struct Code {
  std::string name;
  int32_t value = 0;
  std::string text;
};

struct Theme;

struct Class {
  std::string name;
  const Theme* theme = nullptr;
  std::string where;  // file:line, for errors
  std::optional<int32_t> id;
  std::string base;
  std::string answer;
  std::vector<std::string> marks;
  std::vector<Field> fields;
  std::vector<Code> codes;
  std::vector<std::vector<std::string>> constructors;  // the fields that each one stores
  std::vector<std::string> members;                    // declarations of members written by hand

  bool Has(const std::string& mark) const;
};

struct Enum {
  std::string name;
  const Theme* theme = nullptr;
  bool serial = false;
  std::vector<std::pair<std::string, int32_t>> values;
};

// One schema file, which becomes one header and one source file.
struct Theme {
  std::string path;   // "client/guild"
  std::string space;  // "Tabrine.Core.Protocol.Client"
  std::vector<std::string> includes;
  std::vector<const Class*> classes;
  std::vector<const Enum*> enums;
};

class SchemaError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Schema {
 public:
  // `path` names the theme; its files are read in the given order, bases before what derives from them.
  void Read(const std::string& file, const std::string& path);
  // Looks every name up and refuses what can't be built. Call it once, after the last file.
  void Check() const;

  const std::deque<Theme>& Themes() const { return themes_; }
  const Class* FindClass(const std::string& name) const;
  const Enum* FindEnum(const std::string& name) const;
  // The classes that others derive from.
  std::vector<const Class*> Bases() const;
  // Whether a new object of the class holds containers or objects.
  bool StartsFilled(const Class& each) const;
  // Whether it descends from one of the message bases.
  bool IsMessage(const Class& each) const;
  // The field that a class has or inherits; null when there is none.
  const Field* FindField(const Class& owner, const std::string& name) const;

 private:
  void ReadClass(const std::string& text, Theme& theme, Class& out);
  void ReadMember(const std::string& text, const std::string& where, Class& owner);
  const Field* FindInherited(const Class& owner, const std::string& name) const;
  // A class that the kind names and that never travels; or null.
  const Class* FindWithoutId(const Kind& kind) const;
  void CheckKind(const Class& owner, const Kind& kind) const;
  bool CanStart(const Field& field) const;

  // The model refers to its parts, so they never move.
  std::deque<Theme> themes_;
  std::deque<Class> all_classes_;
  std::deque<Enum> all_enums_;
  std::map<std::string, Class*> classes_;
  std::map<std::string, Enum*> enums_;
};

// The three message bases that stand below this folder, in net/messages/message.h.
bool IsMessageBase(const std::string& name);

}  // namespace ProtocolTool
