// The page for newcomers, followed to the letter: its files are written, its commands run, and they print what it says.

#include <gtest/gtest.h>
#include <unistd.h>

#include <array>
#include <filesystem>
#include <set>
#include <sstream>

#include "core/text/encoding.h"
#include "core/text/text_arg.h"
#include "core/text/text_utils.h"
#include "engine/assets/texture.h"
#include "io/files/cfiles.h"
#include "servers/child_process.h"

namespace Road {
namespace {

namespace fs = std::filesystem;
using QuarnCore::CUtils::ReadAllText;
using QuarnCore::CUtils::ReplaceAll;
using QuarnCore::IO::CFiles::WriteAllText;
using Support::ChildProcess;

// In front of the page's own commands. Each server that those leave in the background is awaited, and ended with them.
// They run at noon, so that the daily event comes only where the page sets the clock.
constexpr const char* kPrelude = R"(```sh
set -e
export no_proxy=127.0.0.1 TZ=NOON$(($(date -u +%-H) - 12))
trap 'for job in $(jobs -p); do kill $job; done' EXIT
ports=(8000 8001)
write_file() { mkdir -p $(dirname $1); cat > $1; }
await_server() {
  until (: < /dev/tcp/127.0.0.1/${ports[0]}) 2> /dev/null; do sleep 0.1; done
  ports=(${ports[1]})
}
```
)";

// Behind them: a package that no client can extract fails only until it is repaired, and a missing list keeps nobody
// out. The page's login tells when the game server refuses the entry, when there is none, and when the line is cut on
// the way. A line that is cut later comes back, unless the server has thrown the player out, also in a game that goes
// on after that. So does one that only falls silent, here after a second login. Who is on his way is not logged in once
// more.
constexpr const char* kEpilogue = R"(
```sh
play() { tabrine --game game --home home --frame-ms 40 --service http://127.0.0.1:8000; }
echo 'no zip' > web/bad.zip
digest=$(md5sum < web/bad.zip | cut -c -32)
echo '[{"path": "http://127.0.0.1:8000/bad.zip", "size": 7, "md5Hash": "'$digest'"}]' > web/2.2.json
if play &> played; then exit 1; fi
pack_game update sources 2.3 game/StreamingAssets web/2.3.zip http://127.0.0.1:8000/2.3.zip web/2.2.json
play > played 2>&1
play > played 2>&1  # nobody has written web/2.3.json
grep -q 'with resources 2.3' played
```

```sh
play_against() {
  kill %2
  wait %2 2> /dev/null || true
  sed "$1" servers.py > changed_servers.py
  ports=(8001)
  python3 changed_servers.py &> servers.log & sleep 1
  tabrine --game game --home home --frame-ms 40 2>&1 || true
}
play_against 's/number, 200/number, 501 if number == 208898 else 200/'
play_against "s/answer = \[{'id'.*/answer = []/"
play_against 's/, 208915: pong//'

cat > sources/lua/Game/Back.lua << 'END OF FILE'
return function()
  local lost = false
  function Fail(reason) Say(reason) Ui.Timer.After(30, LoginMgr.QuitGame) end
  AddFrameUpdater(function()
    local isUp = VQNetManage.Instance:IsGameSocketConnected()
    if lost and isUp then Say("The line is back") LoginMgr.QuitGame() end
    lost = not isUp
  end)
end
END OF FILE
sed -i 's/(Fight)$/(require "Game\/Back")/' sources/lua/Startup/StartupCtrl.lua
pack_game install sources 2.4 game/StreamingAssets
after_ping() { play_against "s/^\( *\)self.send(4, .*/&\n\1if body[5] == 0x13: $1/"; }
after_ping return
after_ping 'self.send(5, NONE)'

cat > sources/lua/Game/Back.lua << 'END OF FILE'
return function()
  local net, login = VQNetManage.Instance, require("Game/Login")
  local function Ask()
    net:Request(QuarnCore.IO.ISerializable.Create("Tabrine.Core.Protocol.Client.ClientPing"), function(problem)
      if problem then return Ui.Timer.After(1, Ask) end
      Say("The server answers again") LoginMgr.QuitGame()
    end)
  end
  login(Ask)
  AddFrameUpdater(function() if not net:IsGameSocketConnected() then login() end end)  -- an impatient player
end
END OF FILE
pack_game install sources 2.5 game/StreamingAssets
after_ping 'self.send = lambda *_: None'
```
```
tabrine: The game server refused with code 501
tabrine: There is no game server
tabrine: The game server does not answer the ping
Entered Home
The line is back
Entered Home
The game server has thrown you out
Entered Home
Entered Home
The server answers again
```
)";

struct Page {
  std::string Commands;  // the blocks that begin with ```sh; one below a line that is only `the/path` writes that file
  std::string Output;    // those that begin with ``` alone

  explicit Page(const std::string& text) {
    std::istringstream lines(text);
    std::string line, above, ignored;
    for (; std::getline(lines, line); above = line) {
      if (!line.starts_with("```")) continue;
      const bool isFile = above.starts_with('`') && above.find('`', 1) == above.size() - 1;
      if (isFile) Commands += "write_file " + above.substr(1, above.size() - 2) + " << 'END OF FILE'\n";
      std::string& block = isFile ? Commands : BlockOf(line, ignored);
      while (std::getline(lines, line) && line != "```") block += line + "\n";
      if (isFile) Commands += "END OF FILE\n";
    }
  }

 private:
  std::string& BlockOf(const std::string& fence, std::string& other) {
    return fence == "```sh" ? Commands : fence == "```" ? Output : other;
  }
};

// On a loopback address of this process's own, where the page's ports are free, and stay so while no server has them.
Page ReadPage() {
  const int id = getpid();
  const std::string address = QuarnCore::FormatText("127.{0}.{1}.{2}", id >> 16, id >> 8 & 255, id & 255);
  const std::string text = ReplaceAll(kPrelude + ReadAllText(OWN_GAME_PAGE) + kEpilogue, "127.0.0.1", address);
  return Page(ReplaceAll(text, "/path/to/build/release", fs::path(PACK_GAME).parent_path().string()));
}

// In a sample of its pixels.
size_t CountColours(const std::string& png) {
  QuarnCore::Engine::Texture picture(1, 1);
  if (!picture.LoadPng(*QuarnCore::IO::CFiles::ReadAllBytes(png))) return 0;
  std::set<std::array<uint8_t, 3>> colours;
  const auto pixels = picture.Pixels();
  for (size_t at = 0; at < pixels.size(); at += 4 * 11) colours.insert({pixels[at], pixels[at + 1], pixels[at + 2]});
  return colours.size();
}

TEST(OwnGameTest, ThePageLeadsFromAnEmptyFolderToTheLastVictory) {
  std::string folder = fs::temp_directory_path() / "own-game-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder.data()));
  const Page page = ReadPage();
  WriteAllText(folder + "/commands", "cd " + folder + "\n" + ReplaceAll(page.Commands, "& sleep 1", "&\nawait_server"));

  const std::string output = folder + "/output", errors = folder + "/errors";
  const std::vector<std::string> command{"/usr/bin/timeout", "200", "/bin/bash", folder + "/commands"};  // ends all
  EXPECT_EQ(ChildProcess({command, {}, output, errors}).Wait(250), 0);
  EXPECT_NE(page.Output, "");
  EXPECT_EQ(ReadAllText(output), page.Output);
  EXPECT_EQ(ReadAllText(errors), "");
  EXPECT_GE(CountColours(folder + "/home/pictures/battle.png"), 3u);  // hero, slime and nothing
  fs::remove_all(folder);
}

}  // namespace
}  // namespace Road
