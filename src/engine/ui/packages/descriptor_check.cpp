/*
 * Collects the mistakes in a set of descriptors instead of stopping at the first. Read parses a
 * file and files its items by package and name; Mistakes then goes through the widgets of every
 * component. That second step has to wait until all files are read, because components refer to
 * items of other packages. Telling wraps each piece of work and turns its FormatError into a line
 * of the list.
 */
#include "engine/ui/packages/descriptor_check.h"

#include <algorithm>

#include "core/errors.h"
#include "engine/ui/packages/descriptor.h"
#include "engine/ui/packages/settings.h"

namespace QuarnCore::Engine::Ui {

template <class Work>
void DescriptorCheck::Telling(const std::string& file, const Blueprint& plan, Work&& work) {
  // Calls are nested: the inner one catches its own error, so the outer work goes on with the next
  // part. Only the rest of the failing work is skipped.
  try {
    work();
  } catch (const FormatError& error) {
    mistakes_.push_back(file + ":" + std::to_string(plan.Line) + ": " + error.Message());
  }
}

void DescriptorCheck::Read(const std::string& file, std::string_view xml) {
  Blueprint plan;
  try {
    plan = ReadDescriptor(xml);
  } catch (const FormatError& error) {
    // There is no element to take a line from, and a parser error already names the line in its
    // message.
    mistakes_.push_back(file + ": " + error.Message());
    return;
  }
  Telling(file, plan, [&] {
    if (plan.Kind != "package") throw FormatError("<" + plan.Kind + "> is no package");
    const std::string name = ReadName(plan, "name");
    // The first package of a name stays. The throw below leaves the second one's parts unread.
    const auto [place, isNew] = packages_.try_emplace(name, Package{file, {}});
    if (!isNew) throw FormatError("A package named \"" + name + "\" is also in " + place->second.file);
    std::map<std::string, std::vector<Item>>& items = place->second.items;
    for (const Blueprint& part : plan.Parts) {
      Telling(file, part, [&] {
        if (part.Kind == "needs") return void(ReadName(part, "package"));
        Item item = ReadItem(part, name);
        const auto isTwin = [&](const Item& it) { return it.Plan.Setting("branch") == part.Setting("branch"); };
        // Items may share a name if their branches differ. A list that the lookup creates here has
        // no twin and gets its item below, so no list stays empty, which KindOf relies on.
        if (std::ranges::any_of(items[item.Name], isTwin)) {
          throw FormatError("Two items are named \"" + item.Name + "\"");
        }
        items[item.Name].push_back(std::move(item));
      });
    }
  });
}

std::vector<std::string> DescriptorCheck::Mistakes() {
  for (const auto& [name, package] : packages_) {
    for (const auto& [item, branches] : package.items) {
      for (const Item& branch : branches) {
        if (branch.What == Item::Kind::Component) CheckWidget(package.file, branch.Plan);
      }
    }
  }
  // Hands the list over and leaves an empty one behind.
  return std::exchange(mistakes_, {});
}

void DescriptorCheck::CheckWidget(const std::string& file, const Blueprint& plan) {
  Telling(file, plan, [&] {
    // An empty kind means the package was not read. The settings cannot be judged then, but the
    // parts below still are.
    const std::string_view kind = plan.Kind == "use" ? KindOf(plan.Setting("component")) : plan.Kind;
    if (!kind.empty()) {
      if (!plan.Parts.empty() && !HoldsWidgets(kind)) throw FormatError("<" + plan.Kind + "> holds nothing");
      CheckSettings(kind, plan);
      const std::string_view item = kind == "list" ? plan.Setting("item") : "";
      // Called only for its error, when the list's item leads nowhere.
      if (!item.empty()) KindOf(item);
    }
    // Reached only if the widget itself had no mistake, as a throw above ends the work for it.
    for (const Blueprint& part : plan.Parts) {
      Telling(file, part, [&] {
        if (!part.Setting("branch").empty()) throw FormatError("Only what stands right in the package has a branch");
      });
      if (part.Kind == "transition") {
        Telling(file, part, [&] { ReadTransition(part); });
      } else {
        CheckWidget(file, part);
      }
    }
  });
}

std::string_view DescriptorCheck::KindOf(std::string_view url, int32_t steps) const {
  constexpr std::string_view kScheme = "ui://";
  const size_t slash = url.find('/', kScheme.size());
  const auto fail = [&] { throw FormatError("No component or picture " + std::string(url)); };
  if (!url.starts_with(kScheme) || slash == url.npos) fail();
  const auto package = packages_.find(url.substr(kScheme.size(), slash - kScheme.size()));
  if (package == packages_.end()) return {};
  const auto found = package->second.items.find(std::string(url.substr(slash + 1)));
  if (found == package->second.items.end()) fail();
  // The first branch that was read speaks for all branches of the name.
  const Item& item = found->second.front();
  if (item.What == Item::Kind::Font) fail();
  if (item.What == Item::Kind::Picture) return "image";
  // The view points into packages_, so it holds as long as the item stays there.
  if (item.Plan.Kind != "use") return item.Plan.Kind;
  // Two components that use each other would lead back and forth for ever; the step count ends
  // that.
  if (steps > 100) throw FormatError("The components use each other in a ring");
  return KindOf(item.Plan.Setting("component"), steps + 1);
}

}  // namespace QuarnCore::Engine::Ui
