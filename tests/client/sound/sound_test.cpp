/*
 * Plays one-second silent clips through the sound manager and checks completions, source reuse and
 * clip unloading. Time moves in tenths of a second through Pass, so a clip started now ends within
 * ten tenths, and scripts record completions as notes.
 */
#include <gtest/gtest.h>

#include "client/sound/sound_manager.h"
#include "engine/scene/scene_object.h"
#include "support/client/screen_world.h"
#include "support/engine/silent_ogg.h"

namespace QuarnCore::Client {
namespace {

// Every clip lasts a second.
class Sounds : public testing::Test {
 protected:
  Sounds() {
    const std::string ogg = Engine::SilentOgg(1);
    Support::FileTree files;
    for (const char* music : {"a", "b", "c", "1/x", "2/x"}) files["audio/music/" + std::string(music) + ".ogg"] = ogg;
    for (int i = 0; i < 17; ++i) files["audio/sound/" + std::to_string(i) + ".ogg"] = ogg;
    files["audio/sound/hit.ogg"] = ogg;
    world.Install(files);
    world.Start();
    world.Run("sound = SoundManager.Instance function noting(word) return function() note(word) end end");
  }

  static std::vector<Ref<Engine::SoundSource>> Playing() {
    auto sources = SoundManager::Instance()->Owner()->AllInTree<Engine::SoundSource>();
    std::erase_if(sources, [](const auto& source) { return !source->IsPlaying(); });
    return sources;
  }
  void Pass(int tenths) { world.Step(tenths, 0.1f); }

  Support::ScreenWorld world;
};

TEST_F(Sounds, MusicGoesOnUnlessItIsReset) {
  // The arguments are name, loop, completion and reset.
  world.Run("sound:PlayMusic('a', false, noting('first'), false)");
  Pass(6);
  // Without reset a repeated request for the current track changes nothing, so its loop flag and
  // completion are dropped. The missing track is reported but does not interrupt the music.
  world.Run("sound:PlayMusic('a', true, noting('ignored'), false) sound:PlayMusic('missing', false, nil, true)");
  Pass(7);
  world.Run("note('[' .. sound.CurrentMusicStrName .. ']') sound:PlayMusic('a', false, noting('replaced'), false)");
  Pass(6);
  // Reset restarts the track 0.6 s in and discards the replaced completion. After 0.7 s more
  // nothing is due yet, and the next 0.7 s pass the new end.
  world.Run("sound:PlayMusic('a', false, noting('again'), true)");
  Pass(7);
  EXPECT_EQ(world.TakeNotes(), "first; []");
  Pass(7);
  EXPECT_EQ(world.TakeNotes(), "again");
  EXPECT_EQ(world.TakeFailures().back(), "sound path is null : audio/music/missing.ogg");
}

TEST_F(Sounds, ATrackStartedByACompletionKeepsItsNameAndCanBeStopped) {
  // The completion starts b while a is being finished, so clearing the name of a must not erase
  // that of b.
  world.Run("sound:PlayMusic('a', false, function() sound:PlayMusic('b', true, nil, false) end, false)");
  Pass(30);
  EXPECT_EQ(SoundManager::Instance()->CurrentMusicStrName(), "b");
  EXPECT_EQ(Playing().size(), 1u);
  world.Run("sound:StopMusic(false)");
  EXPECT_EQ(Playing().size(), 0u);
}

TEST_F(Sounds, StoppingAllForgetsOnlyWhatItStopped) {
  // Ids run 0 for the first hit, 1 for the broken one, 2 for late, 3 for silenced and 4 for ended.
  // The missing sound gets -1 and uses up no id. Stopping with true runs the completions, one of
  // which starts late and another fails; stopping with false drops them.
  world.Run(R"(sound:PlayMusic('a', true, nil, false)
    note(sound:PlaySound('hit', function() late = sound:PlaySound('hit', noting('late')) end), sound:PlaySound('no'))
    sound:PlaySound('hit', function() error('broken') end)
    sound:StopAllSound(true)
    sound:StopSound(late, true)
    sound:PlaySound('hit', noting('silenced'))
    sound:StopAllSound(false)
    note(sound:PlaySound('hit', noting('ended'))))");
  Pass(15);
  EXPECT_EQ(world.TakeNotes(), "0 -1; late; 4; ended");
  // The looping music is untouched by stopping all sounds.
  EXPECT_EQ(Playing().size(), 1u);
}

TEST_F(Sounds, OnlyPresentSourcesTakeAVolume) {
  world.Run(
      "sound:PlaySound('hit') sound:SetVolume(SoundManager.VoiceType.Sound, 0.25) sound:StopAllSound(false)"
      "sound:PlaySound('hit') sound:PlaySound('hit')");
  // The first new sound reuses the source that was set to 0.25. The second needs a fresh source,
  // which starts at full volume.
  ASSERT_EQ(Playing().size(), 2u);
  EXPECT_EQ(Playing()[0]->Volume, 0.25f);
  EXPECT_EQ(Playing()[1]->Volume, 1);
}

TEST_F(Sounds, OfTheClipsOfOneFolderOnlyTheLastStayLoaded) {
  const int64_t before = Engine::Asset::LoadedBytes(TypeOf<Engine::SoundClip>());
  const auto clips = [&] {
    Pass(3);
    // All clips have the same size, so the growth in bytes divided by one clip gives their number.
    // The frames before it let unloading happen.
    return (Engine::Asset::LoadedBytes(TypeOf<Engine::SoundClip>()) - before) / std::ssize(Engine::SilentOgg(1));
  };
  for (const char* name : {"a", "b", "c", "a", "b", "c"}) {
    SoundManager::Instance()->PlayMusic(name, true);
    Pass(1);
  }
  EXPECT_EQ(clips(), 2);
  for (int i = 0; i < 17; ++i) SoundManager::Instance()->PlaySound(std::to_string(i));
  SoundManager::Instance()->StopAllSound(false);
  // The 2 music clips stay beside the last 15 of the 17 sounds.
  EXPECT_EQ(clips(), 2 + 15);
}

TEST_F(Sounds, AThirdTrackUnloadsTheOneUsedLongestAgo) {
  std::map<std::string, Ref<Engine::SoundClip>> clips;  // each in a bundle of its own, which goes with it
  // Playing 1/x again makes 2/x the track used longest ago, so loading a drops 2/x.
  for (const char* name : {"1/x", "2/x", "1/x", "a"}) {
    SoundManager::Instance()->PlayMusic(name, true);
    clips[name] = Playing().at(0)->Sound;
  }
  const WeakRef<Engine::SoundClip> a = clips["1/x"], b = clips["2/x"];
  // The map's strong references would keep the clips alive, so weak ones are taken first.
  clips.clear();
  Pass(3);
  EXPECT_TRUE(Alive(a.lock()));
  EXPECT_FALSE(Alive(b.lock()));
}

}  // namespace
}  // namespace QuarnCore::Client
