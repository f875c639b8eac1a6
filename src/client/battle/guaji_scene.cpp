/*
 * Scrolls a row of background pieces by shifting them a little in each update and sending a piece
 * that reaches the right edge back by the length of the whole row. InitScene builds the row from
 * the first piece, OnUpdate moves it while IsRun is set, and Clear cuts it down to that first
 * piece again, so a later InitScene starts from the same state.
 */
#include "client/battle/guaji_scene.h"

#include "client/battle/battle_mgr.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(GuaJiScene) {
  d.Class("GuaJiScene", Base<Engine::Component>);
  QUARN_FIELD(Width);
  QUARN_FIELD(Speed);
  QUARN_FIELD(Scenes);
  QUARN_FIELD(Bg);
  QUARN_FIELD(Caches);
  QUARN_FIELD(IsRun);
}

Ref<SceneObject> GuaJiScene::FirstPiece() const {
  return Scenes && Scenes->Count() > 0 && Alive((*Scenes)[0]) ? (*Scenes)[0] : nullptr;
}

void GuaJiScene::InitScene() {
  const Ref<SceneObject> first = FirstPiece();
  if (!first) return;
  if (!home_) home_ = first->GetTransform()->LocalPosition();
  for (const float place : {1.0f, 2.0f}) {
    const Ref<SceneObject> copy = first->Copy(first->GetTransform()->Parent());
    copy->GetTransform()->SetLocalPosition({-Width * place, 0, 0});
    Scenes->Add(copy);
    Caches->Add(copy);
  }
}

void GuaJiScene::OnUpdate() {
  const auto battles = BattleMgr::Instance();
  if (!IsRun || !Scenes || (battles && battles->CurZone && battles->CurZone->IsPaused())) return;
  for (const Ref<SceneObject>& piece : *Scenes) {
    if (!Alive(piece)) continue;
    Vector3 position = piece->GetTransform()->LocalPosition();
    position.X += Speed;
    // Subtracting the row's length keeps the overshoot and so the spacing: with Width 6 and three
    // pieces, 6.1 becomes -11.9.
    if (position.X >= Width) position.X -= Width * static_cast<float>(Scenes->Count());
    piece->GetTransform()->SetLocalPosition(position);
  }
}

void GuaJiScene::Clear() {
  IsRun = false;
  // Read before the list is emptied. A piece found here also proves that Scenes exists, which the
  // Add below relies on.
  const Ref<SceneObject> first = FirstPiece();
  if (Scenes) Scenes->Clear();
  if (first) {
    Scenes->Add(first);
    // Left where it has scrolled to, it would open a gap beside the next copies.
    if (home_) first->GetTransform()->SetLocalPosition(*home_);
  }
  home_.reset();
  for (const Ref<SceneObject>& copy : *Caches) Engine::Destroy(copy);
  Caches->Clear();
}

}  // namespace QuarnCore::Client::Battles
