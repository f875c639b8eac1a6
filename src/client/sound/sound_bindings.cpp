/*
 * Gives scripts the sound manager as the class "SoundManager", together with the enum that
 * SetVolume takes.
 */
#include "client/bindings/script_classes.h"
#include "client/sound/sound_manager.h"
#include "lua/binder.h"

namespace QuarnCore::Client {

void BindSound(Lua::Binder& binder) {
  using Clip = const Ref<Engine::SoundClip>&;
  using Name = const std::string&;
  using Completion = SoundManager::Completion;
  // PlayMusic and PlaySound each have one overload by name and one by clip, so a cast must pick
  // which is meant, and its types must match the declaration exactly. Such pointers carry no
  // default arguments: those in the header don't come along with them.
  binder.Class<SoundManager>("SoundManager")
      .Static("CreateInstance", &SoundManager::CreateInstance)
      .Static("Init", &SoundManager::Init)
      .StaticProperty("Instance", &SoundManager::Instance)
      .Property("CurrentMusicStrName", &SoundManager::CurrentMusicStrName)
      .Method("PlayMusic", static_cast<void (SoundManager::*)(Name, bool, Completion, bool)>(&SoundManager::PlayMusic))
      .Method("PlayMusic", static_cast<void (SoundManager::*)(Clip, bool, Completion, bool)>(&SoundManager::PlayMusic))
      .Method("PlaySound", static_cast<int32_t (SoundManager::*)(Name, Completion)>(&SoundManager::PlaySound))
      .Method("PlaySound", static_cast<int32_t (SoundManager::*)(Clip, Completion)>(&SoundManager::PlaySound))
      .Method("StopMusic", &SoundManager::StopMusic)
      .Method("StopSound", &SoundManager::StopSound)
      .Method("StopAllSound", &SoundManager::StopAllSound)
      .Method("SetVolume", &SoundManager::SetVolume);
  binder.Enum<VoiceType>();
}

}  // namespace QuarnCore::Client
