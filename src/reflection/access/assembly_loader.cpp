/*
 * Opens shared libraries as code modules and finds types in them. Each path leads through Open,
 * which checks the file's build mark, loads the library, asks it for its Module and notes that in
 * the shared list behind Opened. ReflectionUtil::LoadDlls and LoadTypeFromDLL go through TryOpen,
 * which turns errors into null. AssemblyLoader instead catches them in AddDll, remembers modules
 * by path and also passes them to RegistAssembly, which LoadDlls doesn't do.
 */
#include "reflection/access/assembly_loader.h"

#include <dlfcn.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <vector>

#include "core/log/logger.h"
#include "core/text/text_utils.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Reflection {
namespace {

using Path = std::filesystem::path;

Log::Logger& LoadLog() {
  static Log::ConsoleLogger log("");
  return log;
}

struct OpenedModules {
  std::mutex lock;
  ArrayList<const Module*> modules;
};

// Never deleted, so the list and its lock stay usable while other static objects are destroyed at
// exit.
OpenedModules& Opened() {
  static OpenedModules& opened = *new OpenedModules;
  return opened;
}

const Type* FindIn(const Module& module, std::string_view fullName) {
  for (auto type : module.Types) {
    if (type().FullName() == fullName) return &type();
  }
  return nullptr;
}

// A FormatError for a file that is no code module.
const Module& Open(const std::string& file) {
  // Looks the mark up in the running program itself; it is null when the program doesn't export
  // that symbol.
  void* const own = dlsym(RTLD_DEFAULT, "QuarnBuildMark");
  if (!own) throw NotSupportedError("This program offers nothing to code modules");
  // "code module of build:" and a digest. The file is read for it, since opening a library runs code of its own.
  const std::string mark = reinterpret_cast<const char* (*)()>(own)();
  std::ifstream input(file, std::ios::binary);
  if (!input) throw IOError("Can't be read");
  const std::string bytes(std::istreambuf_iterator<char>(input), {});
  // The text before the colon is shared by modules of all builds, the whole mark by those of this
  // build. Searching for the short form first tells a file that is no module, which TryOpen merely
  // warns about, from one of another build, which is an error.
  if (bytes.find(CUtils::Split(mark, ':')[0]) == bytes.npos) throw FormatError("No code module");
  if (bytes.find(mark) == bytes.npos) throw NotSupportedError("The module belongs to another build of this program");

  // An absolute path keeps dlopen from searching the library folders for a bare file name.
  // RTLD_NOW resolves all functions here, so a missing one fails the load and not a later call.
  void* const library = dlopen(std::filesystem::absolute(file).c_str(), RTLD_NOW);
  void* const entry = library ? dlsym(library, "QuarnModule") : nullptr;
  // Covers a failed dlopen as well as a missing entry point; dlerror describes whichever came
  // last.
  if (!entry) throw InvalidOperationError(dlerror());
  const Module* const given = reinterpret_cast<const Module* (*)()>(entry)();
  if (!given) throw InvalidOperationError("QuarnModule gives no module");
  const Module& module = *given;
  // Opening the same module again gives the known one. The check goes one way: with A and B known,
  // a file with A alone gives the known module, while one with A and C is refused. ExistAssembly
  // takes the lock of Opened itself, so this must stay ahead of the guard below.
  if (const Module* known = ReflectionUtil::ExistAssembly(module.Name)) {
    const auto isOther = [known](auto type) { return !FindIn(*known, type().FullName()); };
    if (std::ranges::any_of(module.Types, isOther)) {
      throw InvalidOperationError("Another module has the name " + module.Name);
    }
    return *known;
  }
  for (auto type : module.Types) type();  // one that can't be described fails here
  const std::lock_guard guard(Opened().lock);
  Opened().modules.Add(&module);
  return module;
}

// Null in place of an error, which is logged in one line; with `verbos` above 1 in full, with 0 not at all.
const Module* TryOpen(const std::string& file, int32_t verbos) {
  const std::string name = Path(file).filename();
  try {
    return &Open(file);
  } catch (const FormatError& error) {
    // This handler has to come before the general one, which would otherwise report an ordinary
    // library as an error.
    if (verbos > 0) LoadLog().Warn("Ignore Assembly : " + name + (verbos > 1 ? " : " + error.Message() : ""));
  } catch (const std::exception& error) {
    const std::string text = "Load Assembly Error : " + name + " : " + error.what();
    if (verbos == 1) LoadLog().Error(text);
    if (verbos > 1) LoadLog().Error(text, error);
  }
  return nullptr;
}

// Sorted. None for a folder that doesn't exist.
std::vector<std::string> FilesOf(const std::string& folder) {
  std::vector<std::string> files;
  std::error_code missing;
  // With the error code, a folder that can't be opened gives an empty range instead of an
  // exception. A failure while stepping through the entries still throws.
  for (const auto& entry : std::filesystem::directory_iterator(folder, missing)) {
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  std::ranges::sort(files);
  return files;
}

bool HasExtension(const std::string& file, std::string_view extension) {
  return CUtils::StringEqualsIgnoreCase(Path(file).extension().native(), extension);
}

}  // namespace

// Searches the registered modules first, then those that were merely opened, so a registered one
// wins when both have the name.
const Module* ReflectionUtil::ExistAssembly(std::string_view name) {
  ArrayList<const Module*> modules = CurrentAssembies();
  const std::lock_guard guard(Opened().lock);
  modules.AddRange(Opened().modules);
  const auto found = std::ranges::find(modules, name, &Module::Name);
  return found == modules.end() ? nullptr : *found;
}

ArrayList<const Module*> ReflectionUtil::LoadDlls(int32_t verbos) {
  // The link names the running executable, so its own folder is searched, whatever the working
  // directory is.
  return LoadDlls(std::filesystem::read_symlink("/proc/self/exe").parent_path(), nullptr, verbos);
}

ArrayList<const Module*> ReflectionUtil::LoadDlls(const std::string& folder, const FileFilter& filter, int32_t verbos) {
  ArrayList<const Module*> loaded;
  for (const std::string& file : FilesOf(folder)) {
    // A filter replaces the test of the extension altogether, so it can admit files with other
    // endings.
    if (!(filter ? filter(file) : HasExtension(file, ".dll"))) continue;
    if (verbos > 1) LoadLog().Info("Load Assembly : " + file);
    const Module* module = TryOpen(file, verbos);
    if (!module) continue;
    if (verbos > 1) LoadLog().Info("LoadedAssembly : " + module->Name);
    loaded.Add(module);
  }
  return loaded;
}

const Type* ReflectionUtil::LoadTypeFromDLL(const std::string& path, const Type& baseType) {
  const Module* module = TryOpen(path, 1);
  return module ? FindTypeFromAssembly(*module, baseType) : nullptr;
}

const Type* AssemblyLoader::FindType(std::string_view fullName) const {
  for (const Module* module : dlls_.Values()) {
    if (const Type* type = FindIn(*module, fullName)) return type;
  }
  return nullptr;
}

const Module* AssemblyLoader::AddDll(const std::string& file) {
  // Paths are compared as text. "a.dll" and "./a.dll" are two keys, and Open gives the second the
  // module it already knows. A file that fails to open isn't noted, so it can be tried again.
  if (dlls_.ContainsKey(file)) return nullptr;
  try {
    const Module& module = LoadAssembly(file);
    dlls_.Add(file, &module);
    ReflectionUtil::RegistAssembly(module);
    return &module;
  } catch (const std::exception& error) {
    LoadLog().Error("Load Dll Error : " + std::string(error.what()) + " : " + file);
    return nullptr;
  }
}

ArrayList<const Module*> AssemblyLoader::AddDlls(const std::string& folder) {
  ArrayList<const Module*> added;
  for (const std::string& file : FilesOf(folder)) {
    if (!HasExtension(file, ".dll") && !HasExtension(file, ".exe")) continue;
    // Files added earlier give null here, so the result holds just the modules that are new in
    // this call.
    if (const Module* module = AddDll(file)) added.Add(module);
  }
  return added;
}

ArrayList<const Module*> AssemblyLoader::LoadedAssembies() const {
  ArrayList<const Module*> modules;
  modules.AddRange(dlls_.Values());
  return modules;
}

// Errors pass through to AddDll, which logs them with the path; the second line is logged only
// once Open has succeeded.
const Module& AssemblyLoader::LoadAssembly(const std::string& file) {
  LoadLog().Info("Load Dll : " + file);
  const Module& module = Open(file);
  LoadLog().Info("LoadedAssembly : " + module.Name);
  return module;
}

}  // namespace QuarnCore::Reflection
