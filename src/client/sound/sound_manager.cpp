/*
 * Plays one music track and any number of sounds, loading clips by name and keeping the latest of
 * them. PlayMusic and PlaySound get a clip from LoadClip, and StartAudio plays it on a source from
 * the pool. OnUpdate finds what has ended and passes it to StopMusic or StopSound, which forget
 * the entry before StopAudio returns the source and runs the completion. OnCreate must run before
 * anything is played, as it makes the pool.
 */
#include "client/sound/sound_manager.h"

#include <limits>

#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene.h"
#include "reflection/type.h"
#include "resources/assets/asset_mgr.h"

namespace QuarnCore::Client {

using Engine::SoundClip;

QUARN_DESCRIBE_ENUM(VoiceType) {
  d.Enum("SoundManager+VoiceType");
  QUARN_VALUE(Music);
  QUARN_VALUE(Sound);
}

QUARN_DESCRIBE(SoundManager) {
  d.Class("SoundManager", Base<Engine::Component>);
}

namespace {

// Sounds use their clip's name as the pool name, so this one must not equal the name of a clip.
constexpr const char* musicPoolName = "_____music";
constexpr int32_t kCachedTracks = 2;
constexpr int32_t kCachedSounds = 15;

struct TheSoundManager {
  Ref<SoundManager> instance;
};

void UnloadClip(const std::string& path, const Ref<SoundClip>&) {
  AssetMgr::AssetMgr::instance()->UnLoad(path);
}

}  // namespace

Ref<SoundManager> SoundManager::CreateInstance() {
  if (!Engine::FrameLoop::Exists()) return nullptr;
  const Ref<SoundManager> placed = Engine::Scene::Current().First<SoundManager>();
  return placed ? placed : Engine::SceneObject::Create("SoundManager")->Add<SoundManager>();
}

void SoundManager::Init() {
  auto& instance = Engine::PerEngine<TheSoundManager>().instance;
  if (!Alive(instance)) instance = CreateInstance();
}

Ref<SoundManager> SoundManager::Instance() {
  Init();
  return Engine::PerEngine<TheSoundManager>().instance;
}

SoundManager::SoundManager() : musicDic(kCachedTracks, UnloadClip), soundDic(kCachedSounds, UnloadClip) {}

void SoundManager::PlayMusic(const std::string& name, bool isLoop, Completion complete, bool isReset) {
  PlayMusic(LoadClip(musicDic, MUSIC_FOLDER, name), isLoop, std::move(complete), isReset);
}

void SoundManager::PlayMusic(const Ref<SoundClip>& clip, bool isLoop, Completion complete, bool isReset) {
  // When the same track goes on, the new isLoop and completion are dropped with the call.
  if (!Alive(clip) || (!isReset && clip->Name() == currentMusicStr && musicData.IsPlaying())) return;
  const Ref<SoundClip> next = clip;  // the caller's may be that of the source, which lets go
  // Must come before the name is set, because it clears the name. It also returns the old source
  // to the pool, where StartAudio can take it again.
  StopMusic(false);
  currentMusicStr = next->Name();
  musicData = StartAudio(next, musicPoolName, isLoop, std::move(complete));
}

void SoundManager::StopMusic(bool isExecuteComplate) {
  currentMusicStr.clear();
  // musicData is emptied before the completion runs, so a track that the completion starts is not
  // overwritten.
  StopAudio(std::exchange(musicData, {}), isExecuteComplate);
}

int32_t SoundManager::PlaySound(const std::string& name, Completion complete) {
  return PlaySound(LoadClip(soundDic, SOUND_FOLDER, name), std::move(complete));
}

int32_t SoundManager::PlaySound(const Ref<SoundClip>& clip, Completion complete) {
  if (!Alive(clip)) return -1;
  // The counter starts at -1, so the first id is 0; after 2147483647 it goes back to 0, since -1
  // means that nothing was played.
  soundId = soundId == std::numeric_limits<int32_t>::max() ? 0 : soundId + 1;
  soundDatas.Put(soundId, StartAudio(clip, clip->Name(), false, std::move(complete)));
  return soundId;
}

void SoundManager::StopSound(int32_t id, bool isExecuteComplate) {
  StopAudio(soundDatas.RemoveByKey(id), isExecuteComplate);
}

void SoundManager::StopAllSound(bool isExecuteComplate) {
  // Walks a copy, because StopSound removes entries; sounds started by a completion are not in it
  // and play on.
  for (const auto& sound : HashMap(soundDatas)) StopSound(sound.Key, isExecuteComplate);
}

void SoundManager::SetVolume(VoiceType type, float volume) {
  if (type != VoiceType::Music) {
    for (const AudioData& sound : soundDatas.Values()) sound.source->Volume = volume;
  } else if (musicData.source) {
    musicData.source->Volume = volume;
  }
}

void SoundManager::OnCreate() {
  if (!Engine::Scene::Current().First<Engine::SoundListener>()) Owner()->Add<Engine::SoundListener>();
  Owner()->SurvivesSceneLoads = true;
  pool.emplace(Owner());
  pool->InitOnePool(musicPoolName, 1);
}

void SoundManager::OnUpdate() {
  if (musicData.source && !musicData.IsPlaying()) StopMusic(true);
  // Ended ids are gathered first, as StopSound changes the map and must not do so during the walk.
  std::vector<int32_t> ended;
  for (const auto& [id, sound] : soundDatas) {
    if (!sound.IsPlaying()) ended.push_back(id);
  }
  for (const int32_t id : ended) StopSound(id, true);
}

Ref<SoundClip> SoundManager::LoadClip(ClipCache& cache, const char* folder, const std::string& name) {
  // "town" in the music folder becomes "audio/music/town.ogg", which is both the cache key and the
  // path for unloading.
  const std::string path = folder + name + ".ogg";
  Ref<SoundClip> clip = cache[path];
  if (!Alive(clip)) {
    const auto assets = AssetMgr::AssetMgr::instance();
    clip = As<SoundClip>(assets->LoadAsset(path, TypeOf<SoundClip>(), AssetMgr::LoaderMaskUtil::SOUND));
  }
  if (!clip) {
    Engine::EngineLog::Error("sound path is null : " + path);
    return nullptr;
  }
  // A clip found in the cache is put again too, which moves it to the back. With room for 2
  // tracks, playing A, B, A, C drops B and keeps A.
  cache.Enqueue(path, clip);
  clip->SetName(name);
  return clip;
}

auto SoundManager::StartAudio(const Ref<SoundClip>& clip, const std::string& poolName, bool isLoop, Completion complete)
    -> AudioData {
  const Ref<Engine::SoundSource> source = pool.value().Get(poolName);
  source->Sound = clip;
  source->Loops = isLoop;
  source->Play();
  return {source, std::move(complete), poolName};
}

void SoundManager::StopAudio(const AudioData& data, bool isExecuteComplate) {
  if (!data.source) return;
  data.source->Stop();
  data.source->Sound = nullptr;  // an idle source must not keep a clip that is unloaded
  pool->Recycle(data.source, data.name);
  // Comes last, with the source already back in the pool, so a sound that the completion starts
  // may use it.
  if (isExecuteComplate && data.complate) Engine::Guarded(data.complate);
}

}  // namespace QuarnCore::Client
