#pragma once

#include <functional>
#include <optional>
#include <string>

#include "client/sound/audio_object_pool.h"
#include "client/sound/non_repeat_element_queue.h"

namespace QuarnCore::Client {

enum class VoiceType : int32_t { Music = 0, Sound = 1 };
QUARN_DESCRIBED_ENUM(VoiceType);

// One track of music and any number of sounds, by the names of their clips in the asset bundles. The last 2 tracks and
// the last 15 sounds stay loaded. A completion runs in the frame after its clip has ended, when the manager has already
// forgotten it: it may play and stop anything. Its failure is logged.
class SoundManager final : public Engine::Component {
 public:
  using Completion = std::function<void()>;

  static constexpr const char* MUSIC_FOLDER = "audio/music/";
  static constexpr const char* SOUND_FOLDER = "audio/sound/";

  // The one in the scene, or a new one on the object "SoundManager"; none without an engine.
  static Ref<SoundManager> CreateInstance();
  static void Init();
  static Ref<SoundManager> Instance();

  SoundManager();

  // Empty when there is no music.
  const std::string& CurrentMusicStrName() const { return currentMusicStr; }
  // The track that is playing goes on as it is, unless `isReset`; any other ends without its completion. A clip that
  // can't be loaded is logged and changes nothing.
  void PlayMusic(const std::string& name, bool isLoop, Completion complete = nullptr, bool isReset = false);
  void PlayMusic(const Ref<Engine::SoundClip>& clip, bool isLoop, Completion complete = nullptr, bool isReset = false);
  void StopMusic(bool isExecuteComplate);

  // The sound's id, from 0; -1 when there is no clip.
  int32_t PlaySound(const std::string& name, Completion complete = nullptr);
  int32_t PlaySound(const Ref<Engine::SoundClip>& clip, Completion complete = nullptr);
  void StopSound(int32_t id, bool isExecuteComplate);
  void StopAllSound(bool isExecuteComplate);

  // Of what is playing now. A source keeps it when it is used again; a new one starts at full volume.
  void SetVolume(VoiceType type, float volume);

  QUARN_DESCRIBED(SoundManager);

 private:
  using ClipCache = NonRepeatElementQueue<std::string, Ref<Engine::SoundClip>>;

  struct AudioData {
    Ref<Engine::SoundSource> source;
    Completion complate;
    std::string name;  // of the pool that the source returns to

    bool IsPlaying() const { return source && source->IsPlaying(); }
  };

  void OnCreate() override;
  void OnUpdate() override;
  static Ref<Engine::SoundClip> LoadClip(ClipCache& cache, const char* folder, const std::string& name);
  AudioData StartAudio(const Ref<Engine::SoundClip>& clip, const std::string& poolName, bool isLoop,
                       Completion complete);
  void StopAudio(const AudioData& data, bool isExecuteComplate);

  std::optional<AudioObjectPool> pool;
  ClipCache musicDic;
  ClipCache soundDic;
  AudioData musicData;
  std::string currentMusicStr;
  HashMap<int32_t, AudioData> soundDatas;
  int32_t soundId = -1;
};

}  // namespace QuarnCore::Client
