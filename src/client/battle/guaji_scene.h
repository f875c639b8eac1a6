#pragma once

#include <optional>

#include "client/battle/vocabulary.h"
#include "core/collections/array_list.h"
#include "reflection/described.h"

namespace QuarnCore::Client::Battles {

// The background of the idle battle: three pieces side by side, which scroll to the right without end,
// except in a pause.
class GuaJiScene final : public Engine::Component {
 public:
  using Pieces = ArrayList<Ref<SceneObject>>;

  float Width = 6;
  float Speed = 0;                     // a frame, however long that takes
  Ref<Pieces> Scenes = New<Pieces>();  // the template gives the first
  Ref<SceneObject> Bg;                 // only kept
  Ref<Pieces> Caches = New<Pieces>();  // the copies among them
  bool IsRun = false;

  // Puts two copies of the first piece to its left.
  void InitScene();
  void Pause() { IsRun = false; }
  void Resume() { IsRun = true; }
  // Stops. Only the first piece stays, where it began.
  void Clear();

  QUARN_DESCRIBED(GuaJiScene);

 private:
  void OnUpdate() override;
  Ref<SceneObject> FirstPiece() const;

  std::optional<Vector3> home_;  // of the first piece
};

}  // namespace QuarnCore::Client::Battles
