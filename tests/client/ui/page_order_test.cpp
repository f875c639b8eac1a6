/*
 * Plays short sequences of openings, closings and steps back on three pages and compares the page
 * manager with a simple model after each deed. PlayAll builds the sequences, Play carries one out,
 * Hear updates the model from the calls that the views receive, and Judge holds it against the
 * manager and the screen. The views' calls are the model's only source, so a call that is missing
 * or comes twice shows up as a difference. The first complaint is kept and ends the search.
 */
#include <gtest/gtest.h>

#include "client/ui/pavo_root.h"
#include "client/ui/pavo_ui_manager.h"
#include "engine/ui/root.h"
#include "lua/arguments.h"
#include "support/client/screen_world.h"

namespace QuarnCore::Client {
namespace {

// Three packages with a page each. Their views know which pages are open, from what they are told, and one of them does
// a deed of its own in one of its calls.
class PageOrder : public testing::Test {
 protected:
  enum Kind { Window, Full, Popup, kKinds };
  enum Call { OnInit, OnEnter, OnExit, OnExitAll, OnDestroy, kCalls };
  // The order matters: the openings serve as indices into the pages, the closings do so after
  // CloseA is subtracted, and ranges are tested with <=. PlayAll takes Back and TapOutside as
  // limits, and kDeedNames follows the same order.
  enum Deed { OpenA, OpenB, OpenC, Back, CloseA, CloseB, CloseC, CloseAll, TapOutside, kDeeds };
  struct Page {
    Kind kind = Window;
    bool isMade = false, isOpen = false;
    int64_t entry = 0;
    bool isOpened = false;  // in this deed, by whomever
  };
  struct Reaction {
    int page = 0;
    Call call = OnInit;
    Deed deed = OpenA;
    // Armed before each deed and spent by the first matching call, so that the reaction cannot set
    // itself off without end.
    bool isDue = false;
    bool isDone = false;  // in this sequence, at least once
  };

  PageOrder() {
    Support::FileTree files;
    const auto add = [&](const std::string& name, const std::string& items) {
      files["pavui/" + name + "/" + name + "_fui.bytes"] = "<package name='" + name + "'>" + items + "</package>";
    };
    for (const char* page : kNames) add(page, "<group name='Main'><shape name='s' size='9,9'/></group>");
    world.Install(files);
    world.Start();
    for (int page = 0; page < 3; ++page) {
      const auto view = world.Scripts().CreateTable();
      for (int call = 0; call < kCalls; ++call) {
        const auto hear = [this, page, call](Lua::Arguments&) { Hear(page, Call(call)); };
        view->Set(Any(std::string(kCallNames[call])), Any(New<Lua::HostFunction>(hear)));
      }
      world.Scripts().SetGlobal(std::string(kNames[page]) + "View", Any(view));
    }
  }

  static PavoUIManager& UI() { return PavoUIManager::Instance(); }

  void Hear(int number, Call call) {
    Page& page = pages[number];
    const Ref<PavoUI> ui = UI().GetUI(kNames[number]);
    if (call == OnInit) {
      Expect(!std::exchange(page.isMade, true), "is made twice");
      // The mode is set in OnInit, where it is in place before the page is entered for the first
      // time.
      if (page.kind == Full) ui->pavoUIMode = PavoUIMode::HideOtherAndNeedBack;
    } else if (call == OnEnter) {
      page.isOpen = true;
      page.entry = ++entries;
    } else if (call == OnDestroy) {
      Expect(std::exchange(page.isMade, false), "is destroyed twice");
      Expect(!page.isOpen, "is destroyed before it exits");
    } else {
      Expect(std::exchange(page.isOpen, false), "exits without having been entered");
      // A page that has to leave for a full one is hidden here by its view. Without this line Seen
      // would go on counting it.
      if (call == OnExitAll) ui->inst->Visible = false;
    }
    // The exchange stands last, so the reaction is spent only when page and call match. The model
    // is already up to date at this point, which the nested deed needs, as it leads back into
    // Hear.
    if (reaction.page == number && reaction.call == call && std::exchange(reaction.isDue, false)) {
      reaction.isDone = true;
      Do(reaction.deed);
    }
  }

  void Do(Deed deed) {
    if (deed <= OpenC) {
      // Noted before the call, for openings by the view as well. Judge then does not expect a page
      // to be gone that was opened again while it was being closed.
      pages[deed].isOpened = true;
      UI().CreateFUI(kNames[deed], "Main", pages[deed].kind == Popup ? PavoUIType::POP : PavoUIType::WINDOWS);
    } else if (deed == Back) {
      UI().HideCurrPage();
    } else if (deed <= CloseC) {
      UI().ClosePage(kNames[deed - CloseA]);
    } else if (deed == CloseAll) {
      UI().CloseAllPages(true);
    } else {
      Engine::Ui::Root::Current()->ClosePopups();
    }
  }

  // How many windows are on the screen.
  static int Seen() {
    int count = 0;
    for (const Ref<Engine::Ui::Group>& layer :
         {PavoRoot::Instance()->NormalRoot, Ref<Engine::Ui::Group>(Engine::Ui::Root::Current())}) {
      // The pages are told from other children by their names of one letter, so the names must
      // stay that short. The second layer is the root itself, to which popups belong.
      for (const auto& window : layer->Children()) count += window->Visible && window->Name.size() == 1;
    }
    return count;
  }

  void Judge(Deed deed) {
    int open = 0, last = -1;
    for (int number = 0; number < 3; ++number) {
      const Page& page = pages[number];
      const Ref<PavoUI> ui = UI().GetUI(kNames[number]);
      if (page.isOpen) {
        ++open;
        // Entry numbers only grow, so the open page with the highest one was entered last and has
        // to be the current one.
        if (last < 0 || page.entry > pages[last].entry) last = number;
        Expect(ui && ui->inst->Visible && ui->inst->IsOnScreen(), "is open and not seen");
      }
      const bool isClosed = deed == CloseAll || deed == CloseA + number;
      if (isClosed && !page.isOpened) Expect(!ui, "was closed and is still there");
    }
    Expect(Seen() == open, "is seen and not open");
    Expect(UI().GetCurrentUI() == (last < 0 ? nullptr : UI().GetUI(kNames[last])), "is current, but not entered last");
  }

  void Expect(bool holds, const char* complaint) {
    // Later complaints are often consequences of the first, so they are dropped.
    if (!holds && wrong.empty()) wrong = std::string("A page ") + complaint;
  }

  void Play(const std::vector<Deed>& deeds) {
    for (const Deed deed : deeds) {
      reaction.isDue = true;
      for (Page& page : pages) page.isOpened = false;
      Do(deed);
      Judge(deed);
    }
    reaction.isDue = false;
    // Going back as many times as there are windows must empty the screen. The reaction is
    // disarmed before, because a view that opens a page here would spoil the count.
    for (int times = Seen(); times > 0; --times) UI().HideCurrPage();
    Expect(Seen() == 0 && !UI().GetCurrentUI(), "stays however often one goes back");
    // The same world serves the next sequence, so the pages are destroyed and the model's isMade
    // flags fall back through OnDestroy.
    UI().CloseAllPages(true);
    if (!wrong.empty()) Report(deeds);
  }

  void Report(const std::vector<Deed>& deeds) {
    std::string story;
    for (const Page& page : pages) story += std::string(kKindNames[page.kind]) + " ";
    story += std::string("[") + kNames[reaction.page] + "." + kCallNames[reaction.call] + ": " +
             kDeedNames[reaction.deed] + "]";
    for (const Deed deed : deeds) story += std::string(", ") + kDeedNames[deed];
    ADD_FAILURE() << wrong << ": " << story;
  }

  // Every sequence of up to three deeds, from an opening on, with each deed that a's view may do in that call.
  void PlayAll(Call call, std::vector<Deed> deeds = {}) {
    // An empty sequence is extended by openings only, since the other deeds have nothing to act on
    // yet. Later places try every deed.
    for (int deed = 0; deed < (deeds.empty() ? Back : kDeeds) && wrong.empty(); ++deed) {
      deeds.push_back(Deed(deed));
      for (int answer = 0; answer < TapOutside && wrong.empty(); ++answer) {
        reaction = {0, call, Deed(answer)};
        if (NamesCFirst(deeds)) continue;
        Play(deeds);
        if (!reaction.isDone) break;  // the view was not called, so the other answers change nothing
      }
      if (deeds.size() < 3) PlayAll(call, deeds);
      deeds.pop_back();
    }
  }

  // Then it is left out: b and c are alike, and the same is played with b in place of c.
  bool NamesCFirst(std::vector<Deed> deeds) const {
    deeds.push_back(reaction.deed);
    for (const Deed deed : deeds) {
      if (deed == OpenB || deed == CloseB) return false;
      if (deed == OpenC || deed == CloseC) return true;
    }
    return false;
  }

  static constexpr const char* kNames[] = {"a", "b", "c"};
  static constexpr const char* kKindNames[] = {"window", "full", "popup"};
  static constexpr const char* kCallNames[] = {"OnInit", "OnEnter", "OnExit", "OnExitAll", "OnDestroy"};
  static constexpr const char* kDeedNames[] = {"open a",  "open b",  "open c",    "back",       "close a",
                                               "close b", "close c", "close all", "tap outside"};

  Support::ScreenWorld world;
  Page pages[3];
  Reaction reaction;
  int64_t entries = 0;
  std::string wrong;
};

TEST_F(PageOrder, TheCurrentPageIsTheOpenOneThatWasEnteredLast) {
  for (int kinds = 0; kinds < kKinds * kKinds; ++kinds) {
    pages[0].kind = Kind(kinds % kKinds);
    // b and c always share a kind, which is what allows NamesCFirst to leave out half of the
    // cases. With kinds = 5, a is a popup and the others are full pages.
    pages[1].kind = pages[2].kind = Kind(kinds / kKinds);
    for (int call = 0; call < kCalls; ++call) {
      PlayAll(Call(call));
      ASSERT_EQ(wrong, "");
    }
  }
}

}  // namespace
}  // namespace QuarnCore::Client
