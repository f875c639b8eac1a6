/*
 * Writes the Markdown listing of the classes that scripts can use, grouped by namespace.
 * ClassLines turns the members of one class into lines. Classes makes the lines of all classes
 * before any text, because the text of a class leaves out the lines that its bases have too.
 * BoundClasses then joins the texts by group, with the groups sorted by name and the classes of a
 * group in the machine's order.
 */
#include <algorithm>
#include <map>

#include "lua/fields_by_name.h"
#include "reference/lua_types.h"
#include "reference/script_listings.h"
#include "reference/value_texts.h"

using namespace QuarnCore;

namespace Reference {
namespace {

using Lua::ListedClass;
using Lua::ListedMember;
using Lua::Role;

// The lines of one class, each once.
class ClassLines {
 public:
  // The order of these steps is the order in the listing. Overloads that look the same to a script
  // fall together, as Add drops a line that is there already.
  explicit ClassLines(const ListedClass& shown) : shown_(shown) {
    const std::string path = ScriptPath(shown.Path);
    for (const ListedMember& member : Of(Role::Constructor)) Add(path + CallText(member));
    for (const auto& [name, value] : shown.Constants) Add("static " + name + " = " + ValueText(value));
    AddProperties("static ", Role::StaticGetter, Role::StaticSetter);
    for (const ListedMember& member : Of(Role::Static)) {
      Add("static " + member.Name + CallText(member) + RemarkOn(path + "." + member.Name));
    }
    AddProperties("", Role::Getter, Role::Setter);
    for (const ListedMember& member : Of(Role::Method)) {
      // What gives an event is shown like a property, without the brackets of a call.
      const bool isEvent = member.Result && member.Result->Kind == Lua::Shape::Event;
      Add(isEvent ? "event " + member.Name + ": " + PropertyType(member) : member.Name + CallText(member));
    }
  }

  std::vector<std::string> Lines;

 private:
  std::vector<ListedMember> Of(Role role) const {
    std::vector<ListedMember> members;
    std::ranges::copy_if(shown_.Members, std::back_inserter(members), [&](auto& it) { return it.Kind == role; });
    return members;
  }

  void AddProperties(const std::string& mark, Role get, Role set) {
    struct Access {
      const ListedMember* getter = nullptr;
      const ListedMember* setter = nullptr;
    };
    // Joins the getter and the setter of one name into one line and sorts by name. An entry is
    // made only for a getter or a setter, so at least one of the two pointers is set.
    std::map<std::string, Access> properties;
    for (const ListedMember& member : shown_.Members) {
      if (member.Kind == get) properties[member.Name].getter = &member;
      if (member.Kind == set) properties[member.Name].setter = &member;
    }
    for (const auto& [name, access] : properties) {
      const std::string type = PropertyType(access.getter ? *access.getter : *access.setter);
      const char* limits = !access.setter ? ", read-only" : !access.getter ? ", write-only" : "";
      Add(mark + (name == Lua::kOtherMembers ? "any other name" : name) + ": " + type + limits);
    }
  }

  void Add(const std::string& line) {
    if (std::ranges::count(Lines, line) == 0) Lines.push_back(line);
  }

  const ListedClass& shown_;
};

class Classes {
 public:
  explicit Classes(const Lua::Machine& scripts) : all_(scripts.Classes()) {
    for (const ListedClass& shown : all_) lines_[shown.Class] = ClassLines(shown).Lines;
  }

  const std::vector<ListedClass>& All() const { return all_; }

  std::string TextOf(const ListedClass& shown) const {
    std::string text = "\n### " + ScriptPath(shown.Path) + "\n";
    std::vector<std::string> bases;
    for (const auto& base : shown.Class->Bases) {
      if (base.Class->IsBound) bases.push_back(ScriptPath(base.Class->Name));
    }
    if (const Type* type = shown.Class->Description; type && type->Map()) bases.push_back("Map");
    if (!bases.empty()) text += "Has the members of " + JoinTexts(bases, ", ") + ".\n\n";
    // Needs a class out of All(), since at() throws for one whose lines the constructor hasn't
    // made.
    for (const std::string& line : lines_.at(shown.Class)) {
      if (!IsInherited(*shown.Class, line)) text += "- " + line + "\n";
    }
    return text;
  }

 private:
  // A description binds the members of its bases once more.
  bool IsInherited(const Lua::ClassInfo& info, const std::string& line) const {
    // Compares whole lines, so a member that takes or gives other types than the base's is still
    // listed. A base without lines of its own is passed through, and the search goes on in its
    // bases.
    return std::ranges::any_of(info.Bases, [&](const auto& base) {
      const auto found = lines_.find(base.Class);
      return (found != lines_.end() && std::ranges::count(found->second, line) > 0) || IsInherited(*base.Class, line);
    });
  }

  const std::vector<ListedClass> all_;
  std::map<const Lua::ClassInfo*, std::vector<std::string>> lines_;
};

// A nested class stands with the one around it.
std::string GroupOf(const ListedClass& shown) {
  // "Ui.Panel+Item" is cut to "Ui.Panel" and so falls into group "Ui". Without a '+', find gives
  // npos and substr keeps the whole path.
  const std::string_view outer = std::string_view(shown.Path).substr(0, shown.Path.find('+'));
  const size_t dot = outer.rfind('.');
  return dot == std::string_view::npos ? "Classes without a namespace" : std::string(outer.substr(0, dot));
}

}  // namespace

std::string BoundClasses(const Lua::Machine& scripts) {
  std::map<std::string, std::string> groups;
  const Classes classes(scripts);
  for (const ListedClass& shown : classes.All()) groups[GroupOf(shown)] += classes.TextOf(shown);
  std::string text;
  for (const auto& [name, members] : groups) text += "\n## " + name + "\n" + members;
  return text;
}

}  // namespace Reference
