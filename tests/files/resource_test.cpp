/*
 * Checks how resource paths are cleaned, split and joined, and which source answers a load: files,
 * an HTTP source or an archive. The sources and the path root are shared by the loaders and would
 * leak from one test into the next, so the fixture resets them after each test. Its Load and Open
 * also compare two ways to ask for the same path, so a plain call to either is a check in itself.
 * MemorySource stands in for the pluggable sources and answers with the path it was asked for.
 */
#include "files/resource.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <future>
#include <thread>

#include "files/default_resource_loader.h"
#include "files/join_inside.h"
#include "files/temp_directory.h"

namespace QuarnCore::IO {
namespace {

std::string TextOf(const Ref<ByteArray>& data) {
  // Null gets a text of its own, so that a missing resource can't be mistaken for an empty one.
  return data ? std::string(data->begin(), data->end()) : "(none)";
}

// Holds resources in memory, in place of an archive or a web server. Fails for "broken".
struct MemorySource : IResourceSource {
  explicit MemorySource(std::string name) : name(std::move(name)) {}
  bool Exist(const std::string& path) override {
    if (path.ends_with("broken")) throw IOError("broken source");
    return path.ends_with(name);
  }
  bool TryLoad(const std::string& path, Ref<ByteArray>& data) override {
    if (!Exist(path)) return false;
    // The content is the path as it arrived, which shows what the loader cut off or put in front.
    data = New<ByteArray>(path);
    return true;
  }
  bool TryOpen(const std::string& path, OpenStream& stream) override {
    Ref<ByteArray> data;
    if (!TryLoad(path, data)) return false;
    stream = std::make_unique<MemoryStream>(data);
    return true;
  }
  bool TryList(const std::string& path, Ref<Array<std::string>>& names) override {
    names = New<Array<std::string>>(std::initializer_list<std::string>{name});
    return path == "dir";
  }
  const std::string name;
};

// Restores what all default loaders share.
class ResourceTest : public testing::Test {
 protected:
  void TearDown() override {
    DefaultResourceLoader::SetMPQ(nullptr);
    DefaultResourceLoader::SetHttp(nullptr);
    DefaultResourceLoader::SetRoot("");
  }

  static std::string Load(const std::string& path) {
    const std::string text = TextOf(Resource::LoadData(path));
    // The blocking and the asynchronous load must agree, also when nothing is found.
    EXPECT_EQ(TextOf(Resource::LoadDataAsync(path).Result()), text) << path;
    return text;
  }
  static std::string Open(const std::string& path) {
    const OpenStream stream = Resource::LoadDataAsStream(path);
    // A path exists exactly when it can be opened.
    EXPECT_EQ(Resource::ExistData(path), stream != nullptr) << path;
    return stream ? TextOf(IOUtil::ReadExpect(*stream, static_cast<int32_t>(stream->Length()))) : "(none)";
  }

  TempDirectory directory;
};

TEST(ResourcePathTest, FormatsPaths) {
  // A step up removes the name before it, and steps with nothing left to remove stay in front. The
  // double slash survives after a scheme of seven characters but not after one of ten, and the
  // last case shows that characters are counted, not bytes.
  const std::pair<std::string, std::string> cases[] = {
      {"x//y/./z", "x/y/z"},
      {"./a/b", "/a/b"},
      {"a//b", "a/b"},
      {"a\\b\\\\c", "a/b/c"},
      {"file:///a//b", "file:///a/b"},
      {"res://a/./b", "res://a/b"},
      {"a/b/c/../../d", "a/d"},
      {"y/../z", "z"},
      {"data/x/../../../y", "../y"},
      {"../../a", "../../a"},
      {"/../a", "/../a"},
      {"sevenab://x//y", "sevenab://x/y"},
      {"somescheme://x", "somescheme:/x"},
      {"资源资源资源资://x", "资源资源资源资://x"},
  };
  for (const auto& [path, expected] : cases) EXPECT_EQ(Resource::FormatPath(path), expected) << path;
}

TEST(ResourcePathTest, FindsTheParent) {
  // Slashes at the end are dropped before the last name is cut, so "a/b//" gives "a". Backslashes
  // separate too and are kept as they are.
  const std::pair<std::string, std::string> cases[] = {
      {"a/b/c", "a/b"}, {"a/b/c/", "a/b"}, {"a/b//", "a"}, {"a\\b\\c\\", "a\\b"}, {"abc", ""}, {"/abc", ""},
      {"abc/", ""},     {"/", ""},         {"", ""},
  };
  for (const auto& [path, expected] : cases) EXPECT_EQ(Resource::ParentPath(path), expected) << path;
}

TEST(ResourcePathTest, JoinsOutsideNamesOnlyInsideTheRoot) {
  // A step up is fine while it stays under the root, and "..b" is an ordinary name.
  const std::pair<std::string, std::string> inside[] = {
      {"a.txt", "/root/a.txt"}, {"a\\b/./c", "/root/a/b/c"}, {"a/../b", "/root/b"}, {"a/..b", "/root/a/..b"}};
  for (const auto& [name, expected] : inside) {
    EXPECT_EQ(JoinInside("/root", name), expected);
    EXPECT_EQ(JoinInside("/root/", name), expected);
  }
  // Refused are names that lead to the root itself, climb out of it at any point, or start at a
  // root or a drive. "a/../../b" climbs out although it ends in a plain name.
  for (const std::string name : {"", ".", "..", "../a", "a/../../b", "a\\..\\..\\b", "/a", "\\a", "C:\\a", "C:a"}) {
    EXPECT_THROW(JoinInside("/root", name), ArgumentError) << name;
  }
  EXPECT_THROW(JoinInside("/root", std::string("a\0b", 3)), ArgumentError);
}

TEST_F(ResourceTest, ReadsFilesByPathPrefixAndRoot) {
  const std::string file = directory.Put("a.txt", "\xEF\xBB\xBFtext");
  // Loads give the raw bytes with the byte order mark; only LoadAllText removes it.
  EXPECT_EQ(Load(file), "\xEF\xBB\xBFtext");
  EXPECT_EQ(Open("file://" + file), "\xEF\xBB\xBFtext");
  EXPECT_EQ(Resource::LoadAllText(file), "text");

  // Only loads take a prefix in any case.
  EXPECT_EQ(Load("FILE://" + file), "\xEF\xBB\xBFtext");
  EXPECT_EQ(Open("FILE://" + file), "(none)");

  EXPECT_EQ(Load("a.txt"), "(none)");
  Resource::SetPathRoot(directory.path);
  EXPECT_EQ(Load("a.txt"), "(none)") << "a root without a prefix serves nothing";
  Resource::SetPathRoot("file://" + directory.path);
  EXPECT_EQ(Load("a.txt"), "\xEF\xBB\xBFtext");
  EXPECT_EQ(Open("a.txt"), "\xEF\xBB\xBFtext");
}

TEST_F(ResourceTest, KeepsARootSetBeforeItsFirstUse) {
  directory.Put("a.txt", "text");
  DefaultResourceLoader::SetRoot("file://" + directory.path);
  EXPECT_EQ(Load("a.txt"), "text");
}

TEST_F(ResourceTest, ReportsWhatIsMissing) {
  directory.Put("sub/a.txt", "");
  for (const std::string& path : {directory.path + "none", directory.path + "sub", std::string("mpq://a/b"),
                                  std::string("http://host/a"), std::string("res://a")}) {
    EXPECT_EQ(Load(path), "(none)") << path;
    EXPECT_EQ(Open(path), "(none)") << path;
    EXPECT_FALSE(Resource::LoadAllText(path)) << path;
  }
  // An empty file is found and gives an empty text, unlike the null for a missing one.
  EXPECT_EQ(Resource::LoadAllText(directory.path + "sub/a.txt"), "");
}

TEST_F(ResourceTest, ListsTheFilesOfADirectory) {
  for (const char* name : {"b", "a", "sub/c"}) directory.Put(name, "");
  Ref<Array<std::string>> names = Resource::ListFiles(directory.path);
  // The order of the names isn't part of the check. The directory "sub" and the file in it are
  // left out.
  std::sort(names->begin(), names->end());
  EXPECT_EQ(*names, (Array<std::string>{"a", "b"}));
  try {
    Resource::ListFiles("no/where");
    FAIL();
  } catch (const Exception& error) {
    EXPECT_EQ(error.Message(), "目录不存在:no/where");
  }
}

TEST_F(ResourceTest, AsksThePluggedSources) {
  const std::string file = directory.Put("x/entry", "file");
  DefaultResourceLoader::SetHttp(New<MemorySource>("page"));
  // One source serves both http and https and gets the full address.
  EXPECT_EQ(Load("https://host/page"), "https://host/page");
  EXPECT_EQ(Open("http://host/page"), "http://host/page");
  Resource::SetPathRoot("http://host/");
  EXPECT_EQ(Load("page"), "http://host/page");
  // The source throws here, and the loader turns that into a missing resource.
  EXPECT_EQ(Load("broken"), "(none)");

  // Making a loader with an archive also sets the archive and the root that the others use.
  DefaultResourceLoader archive(New<MemorySource>("entry"));
  EXPECT_EQ(Resource::PathRoot(), "mpq://") << "the root is shared";
  // The archive is asked without the prefix, as the returned path shows.
  EXPECT_EQ(Load("mpq://x/entry"), "x/entry");
  EXPECT_EQ(Open("x/entry"), "x/entry");
  // This path ends in "entry" too, so both could serve it.
  EXPECT_EQ(Load(file), "file") << "files come before the archive";
  EXPECT_EQ(Load("broken"), "(none)") << "errors are logged, not raised";
  // There is no such directory on disk, so the names come from the archive.
  EXPECT_EQ(*Resource::ListFiles("dir"), (Array<std::string>{"entry"}));
}

TEST_F(ResourceTest, CallsBackWhenALoadEnds) {
  std::promise<std::string> text;
  Resource::LoadDataAsync(directory.Put("a", "text"),
                          [&](const Ref<ByteArray>& data) { text.set_value(TextOf(data)); });
  // Waits for the callback, which may run on another thread.
  EXPECT_EQ(text.get_future().get(), "text");

  std::thread::id thread;
  Resource::LoadDataAsync("none", [&](const Ref<ByteArray>& data) {
    EXPECT_FALSE(data);
    thread = std::this_thread::get_id();
  });
  // With nothing to load, the callback has already run on the calling thread when the call
  // returns, so the variable can be read without waiting.
  EXPECT_EQ(thread, std::this_thread::get_id());
}

}  // namespace
}  // namespace QuarnCore::IO
