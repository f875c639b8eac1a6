/*
 * Runs login, entry, quick login and reconnection through client scripts against small servers
 * that answer, refuse, fall silent or hang up, and checks what the scripts are told. The first
 * fixture brings up the servers and a script world, and its test compares the notes that fixed
 * scripts leave. The second plays things in pairs, and its script notes just what breaks the
 * rules, so an empty list of notes means success. Time comes from a manual clock and the world's
 * steps, while answers arrive from a network thread, so the tests wait in loops.
 */
#include "client/account/login_road.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "client/network/vq_net_manage.h"
#include "core/time/clock.h"
#include "protocol/client/session.h"
#include "protocol/serializer.h"
#include "servers/game_server.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

namespace Session = Tabrine::Core::Protocol::Client;

// Each server has its own way with clients, and scripts know its address by that name. Nobody listens at GONE.
class LoginRoadTest : public testing::Test {
 protected:
  // Answers logins and game entries with two fixed codes. With 0 a request gets no answer at all:
  // `mute` lets a login through and leaves the entry hanging.
  struct Server : Support::GameServer {
    Server(int32_t loginCode, int32_t entryCode) : GameServer(New<Tabrine::Core::Serializer>()) {
      // The comma operator first clears IsLost and then gives the answer, so a login brings the
      // network back.
      OnLogin([=, this](auto&) { return IsLost = false, Answer<Session::ClientEnterServerResponse>(loginCode); });
      // IsLost is read when the request comes, not when the handler is set, because a test may
      // change it in between.
      OnRequest(TypeOf<Session::ClientEnterGameRequest>(),
                [=, this](auto&) { return Answer<Session::ClientEnterGameResponse>(IsLost ? 0 : entryCode); });
    }
    // Without a code there is none.
    template <class Response>
    static Ref<Response> Answer(int32_t code) {
      const auto answer = code > 0 ? New<Response>() : nullptr;
      // Codes above 299 are refusals here: 403 carries the message "no", 200 an empty one.
      if (answer) answer->s2c_code = code, answer->s2c_msg = code > 299 ? "no" : "";
      return answer;
    }
    std::atomic<bool> IsLost{false};  // its client's network has gone without a word, until the next login
  };

  LoginRoadTest() {
    // Both switches are set before the world starts, so no script meets these servers at their
    // defaults.
    closing.HangUpAfterHandshake = true;
    silent.AnswerHandshakes = false;
    world.Launch();
    world.Run("GONE, names = '127.0.0.1:1', {}");
    // For OPEN this makes a global OPEN that holds the address, and an entry in `names` that leads
    // from the address back to the word, so that notes show a name instead of an address.
    for (const auto& [name, server] : servers) {
      world.Run(FormatText("{0} = '{1}' names[{0}] = '{0}'", name, server.Address()));
    }
    world.Run("net, reconnector, leave = VQNetManage.Instance, GameSceneMgr.Instance, LoginMgr.DisConnertor");
  }

  ManualClock clock;
  // The login code comes first, then the entry code: `full` accepts a login with 200 and refuses
  // the entry with 504, while `refusing` already fails the login. Members are destroyed in reverse
  // order, so the world goes before the servers and the clock.
  Server open{200, 200}, refusing{403, 200}, full{200, 504}, closing{200, 200}, silent{200, 200}, mute{200, 0};
  const std::vector<std::pair<const char*, Server&>> servers{
      {"OPEN", open}, {"REFUSING", refusing}, {"FULL", full}, {"CLOSING", closing}, {"SILENT", silent}, {"MUTE", mute}};
  Support::ShellWorld world;
};

TEST_F(LoginRoadTest, EachEndIsToldInItsOwnWords) {
  // A note joins its parts with spaces, so an end without reason and message reads "disconnected"
  // and two spaces. `onEnd` is cleared before it is called, since the call may set the next one;
  // this lets a case chain several ends.
  world.Run(R"(
    EventManager.Subscribe(GameEvent.SYS_NOTWORK_DISCONNECTED, function(_, data)
      local how = data[1]
      note(reconnector.Reconnecting and "attempt failed" or "disconnected", how.reason or how.code or "", how.msg or "")
      local react = onEnd
      onEnd = nil
      if react then react() end
    end)
    function login(server, next)
      LoginMgr.EnterServerRequest(server, "a", "t", 0, function(answer)
        note(names[server], answer.s2c_code, net.NetClient.IsConnected)
        if next then next() end
      end)
    end
    function enter() LoginMgr.EnterGameRequest(nil, "a", "1", function() note("entered") end) end
    function quick() LoginMgr.QuickLogin(function() note("back") end) end
    function reconnect() reconnector:ReConnect() end)");
  // A script and the notes it must leave, parted by semicolons. In the last case the login at GONE
  // ends with 4, the first `onEnd` asks for a reconnection, that attempt fails with 4 while
  // Reconnecting is true, and the second `onEnd` logs in at OPEN and enters: four notes.
  constexpr const char* kCases[][2] = {
      {"quick()", "disconnected 4 "},
      {"login(OPEN, enter)", "OPEN 200 true; entered"},
      {"login(REFUSING, function() login(OPEN) end)", "REFUSING 403 false; OPEN 200 true"},
      {"login(SILENT) leave()", "disconnected 1 "},
      {"login(SILENT) net:InitNetWork()", "disconnected 1 "},
      {"login(SILENT) login('') login(OPEN)", "OPEN 200 true"},
      {"login('a..b:1') reconnect()", "disconnected 4 "},
      {"login(GONE) reconnector.Reconnecting = true", "disconnected 4 "},
      {"enter()", "disconnected  "},
      {"login(OPEN, function() leave() quick() end)", "OPEN 200 true; back"},
      {"login(FULL, quick)", "FULL 200 true; disconnected 504 no"},
      {"login(REFUSING, reconnect)", "REFUSING 403 false; disconnected 403 no"},
      {"login(GONE) onEnd = function() reconnect() onEnd = function() login(OPEN, enter) end end",
       "disconnected 4 ; attempt failed 4 ; OPEN 200 true; entered"},
  };
  for (const auto& [script, notes] : kCases) {
    world.Run(script);
    EXPECT_EQ(world.TakeNotes(), "") << "no end comes from inside a call: " << script;
    // One note more than there are semicolons: "OPEN 200 true; entered" holds one, so two notes
    // are awaited.
    EXPECT_EQ(world.AwaitNotes(static_cast<int>(std::ranges::count(std::string_view(notes), ';')) + 1), notes)
        << script;
    EXPECT_EQ(world.Eval("reconnector.Reconnecting"), "false") << script;
    // Whatever the case ended in, leaving afterwards must be silent: 20 steps of 0.25 may bring
    // neither a further note nor a new attempt. It also clears the ground for the next case.
    world.Run("leave()");
    world.Step(20, 0.25f);
    EXPECT_EQ(world.TakeNotes(), "") << script;
    EXPECT_EQ(world.Eval("reconnector.Reconnecting, net.server_connecting"), "false false") << script;
  }

  // Two ways to give up a running reconnection must look alike: one "disconnected 1", and nothing
  // left under way.
  for (const char* end : {"leave()", "reconnector.Reconnecting = false"}) {
    world.Run("login(SILENT) leave()");
    EXPECT_EQ(world.AwaitNotes(), "disconnected 1 ");
    // The second request comes while the first is still running and must not add an end of its
    // own: the single note checked below stands for both.
    for (int asked = 0; asked < 2; ++asked) {
      world.Run("reconnect()");
      world.Step(5, 0.25f);
      EXPECT_EQ(world.Eval("reconnector.Reconnecting, net.server_connecting"), "true true");
    }
    world.Run(end);
    world.Step(20, 0.25f);
    EXPECT_EQ(world.TakeNotes(), "disconnected 1 ") << end;
    EXPECT_EQ(world.Eval("reconnector.Reconnecting, net.server_connecting"), "false false") << end;
  }

  // The handler logs in again from inside the kick event. The first login just notes its answer;
  // the one after the kick notes its answer and enters, and no "disconnected" may come between.
  world.Run(
      "EventManager.Subscribe(GameEvent.EVENT_SYS_NOTWORK_KICKED, function() login(OPEN, enter) end) login(OPEN)");
  EXPECT_EQ(world.AwaitNotes(), "OPEN 200 true");
  open.Kick("out");
  EXPECT_EQ(world.AwaitNotes(2), "OPEN 200 true; entered");
}

// Plays everything that can happen once after everything else, and notes what scripts are told wrongly.
class LoginRoadWalk : public LoginRoadTest {
 protected:
  LoginRoadWalk() {
    LoginRoad::Instance().TimeoutMS = 20;
    // `begun` holds what still waits for its end, keyed by a fresh table so that two waits of one
    // name stay apart. `login` and `quick` replace the whole set, so what they displace may end
    // without a word, while `enter` adds to it. `wanted` excuses a "disconnected" after a
    // reconnection was asked for. A refused entry is crossed off by hearRefusedEntries() and not
    // by its callback. `wrong` adds the last four steps: of ten, the steps 7 to 10.
    world.Run(R"(
      begun, steps = {}, {}  -- what waits for its end; what has happened
      function wrong(what) note(what .. " after " .. table.concat(steps, ", ", math.max(1, #steps - 3))) end

      -- With `atNextWord`, a step is taken from inside the next word to a script.
      function react() local take = reaction reaction = nil if take then take() end end
      function step(name, take)
        react()
        steps[#steps + 1] = name
        if atNextWord then reaction = take else take() end
      end

      function begin(name, next)
        local it = {name}
        begun[it] = true
        return function(answer)
          if not begun[it] then wrong(name .. " ends twice") end
          begun[it] = nil
          if next and answer.IsSuccess then next() end
          react()
        end
      end
      function login(address) begun = {} LoginMgr.EnterServerRequest(address, "a", "t", 0, begin("a login", enter)) end
      function enter() LoginMgr.EnterGameRequest(nil, "a", "1", begin("an entry")) end
      function quick() begun = {} LoginMgr.QuickLogin(begin("a quick login")) end
      function reconnect(call) call() wanted = true end
      function hearRefusedEntries()
        net:OnRequestEnd("+", function(_, code)
          for it in pairs(code > 299 and begun or {}) do if it[1] == "an entry" then begun[it] = nil break end end
        end)
      end
      hearRefusedEntries()
      EventManager.Subscribe(GameEvent.EVENT_SYS_NOTWORK_KICKED, react)
      EventManager.Subscribe(GameEvent.SYS_NOTWORK_DISCONNECTED, function()
        if net.NetClient.IsConnected or net:IsGateSocketConnected() then wrong("'disconnected' with a line") end
        if not reconnector.Reconnecting then
          if not next(begun) and not wanted then wrong("'disconnected' for nothing") end
          begun, wanted = {}, false
        end
        react()
      end)
      function rest()
        for it in pairs(begun) do wrong(it[1] .. " never ends") end
        begun, wanted = {}, false
      end)");
  }

  struct Thing {
    std::string name;
    std::function<void()> happen;
  };

  std::vector<Thing> Things() {
    std::vector<Thing> things;
    // Each string is both the name and the script of a step. InitNetWork() is followed by
    // hearRefusedEntries() so that the listener for refusals is in place afterwards, too.
    for (const char* call :
         {"login(OPEN)", "login(REFUSING)", "login(FULL)", "login(CLOSING)", "login(SILENT)", "login(MUTE)",
          "login(GONE)", "login('a..b:1')", "login('')", "enter()", "quick()",
          "reconnect(function() reconnector:ReConnect() end)", "reconnect(function() reconnector:TryReConnect() end)",
          "reconnect(function() reconnector.Reconnecting = true end)", "reconnector.Reconnecting = false", "leave()",
          "net:InitNetWork() hearRefusedEntries()"}) {
      // {0} stands twice: "leave()" becomes step([[leave()]], function() leave() end). Double
      // square brackets make a Lua string without escapes, so the quotes in login('') do no harm.
      things.push_back({call, [=, this] { world.Run(FormatText("step([[{0}]], function() {0} end)", call)); }});
    }
    const auto add = [&](const char* name, std::function<void()> happen) {
      // The script only notes the step; the deed is done from C++ right after, also when
      // atNextWord is true. Passing `react` changes nothing, because `step` has already taken the
      // waiting reaction.
      things.push_back({name, [=, this] { world.Run(FormatText("step('{0}', react)", name)), happen(); }});
    };
    const auto addToServers = [&](const char* name, void (*act)(Server&)) {
      // The list outlives this function, so `act` is captured by value, as are the name and the
      // deed in `add`.
      add(name, [=, this] { std::ranges::for_each(servers, [&](auto& named) { act(named.second); }); });
    };
    addToServers("cut", [](Server& it) { it.Cut(); });
    addToServers("kick", [](Server& it) { it.Kick("out"); });
    addToServers("network lost", [](Server& it) { it.IsLost = true; });
    // The clock leaps a minute while the step itself reports 0.25, so whatever compares clock
    // times sees a sudden gap.
    add("sleep", [this] { clock.AdvanceMS(60'000), world.Step(1, 0.25f); });
    add("time", [this] { PassTime(); });
    return things;
  }

  // Busy means that a connection is being made or a request still lacks its response.
  static bool IsBusy() {
    const VQNetManage& net = VQNetManage::Instance();
    return net.server_connecting || net.Connector()->AwaitsResponse();
  }
  void Play(const Thing& thing) {
    thing.happen();
    // At least three frames, and up to 20 while busy, so a login at SILENT can still be pending
    // when the next thing comes. The steps take no time and leave the clock alone; usleep gives
    // the network's thread a chance to run.
    for (int frame = 0; frame < 3 || (frame < 20 && IsBusy()); ++frame) world.Step(1, 0), usleep(50);
  }
  // Until all that waited must have ended, also what the last word to a script has begun.
  void PassTime() {
    // Twice, because react() may take a waiting step that begins something new, and that needs
    // time to end as well. Only then may rest() note what is still open as never ending.
    Calm();
    world.Run("react()");
    Calm();
    world.Run("rest()");
  }
  // What has begun is asked, too: an answer on its way from the network's thread is neither awaited nor told.
  void Calm() {
    const auto isCalm = [this] {
      const VQNetManage& net = VQNetManage::Instance();
      // Between two attempts a reconnection may not look busy, so it is asked about separately:
      // either the connector is up or no reconnection is under way. Last, the script must be
      // waiting for nothing.
      return !IsBusy() && (net.IsConnectorUp() || !LoginRoad::Instance().Reconnecting()) &&
             world.Eval("next(begun)") == "nil";
    };
    // Four calm frames in a row are needed; one that is not calm sets the count back to 0. The
    // bound of 20,000 frames lets the loop finish when something never ends, and rest() then
    // reports it.
    for (int frame = 0, calm = 0; frame < 20'000 && calm < 4; ++frame) {
      calm = isCalm() ? calm + 1 : 0;
      clock.AdvanceMS(1000);
      world.Step(1, 0.5f);
      if (calm == 0) usleep(200);
    }
  }
};

TEST_F(LoginRoadWalk, WhateverFollowsWhateverEachThingEndsOnceAndDisconnectedMeansOut) {
  // In the second round the scripted steps are taken from inside the next callback or event, so
  // calls also come while the client is in the middle of telling a script something.
  for (const char* when : {"false", "true"}) {
    world.Run(FormatText("atNextWord = {0}", when));
    const std::vector<Thing> things = Things();
    // For A, B and C the order is A, A B, A C, B, B C, C, so A comes right before B and B right
    // before A. The 22 things make 22 single plays and 231 pairs, 484 plays a round. Nothing is
    // reset between them, so each thing meets what the earlier ones left behind.
    for (size_t first = 0; first < things.size(); ++first) {
      Play(things[first]);
      for (size_t second = first + 1; second < things.size(); ++second) Play(things[first]), Play(things[second]);
    }
    // Lets the last things end, so that their faults are noted before the check and the next round
    // starts calm.
    PassTime();
    EXPECT_EQ(world.TakeNotes(), "") << "at the next word: " << when;
  }
}

}  // namespace
}  // namespace QuarnCore::Client
