/*
 * Moves a runner along z by a tween and multiplies it in two rounds, so that one can become 6 and
 * then 36. The flags are set before the copies are made and keep a round from being repeated.
 */
#include "client/mini_game/charactor_move.h"

#include "core/numbers/random_utils.h"
#include "engine/frame/per_engine.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Runner {

QUARN_DESCRIBE(CharactorMove) {
  d.Class("CharactorMove", Base<Engine::Component>);
  QUARN_FIELD(hasCopy1);
  QUARN_FIELD(hasCopy2);
}

void CharactorMove::OnStart() {
  Engine::Tween::MoveZ(GetTransform(), -100, Engine::Pace::Over(20))->Eased(Engine::Ease::Linear);
}

void CharactorMove::OnUpdate() {
  constexpr int32_t kFollowers = 5;
  const float z = GetTransform()->Position().Z;
  if (z < -50) return Engine::Destroy(Owner());
  // Only a frame that finds it between -12 and -10 starts this round.
  if (z > -12 && z < -10 && !hasCopy1) CopySelf(1, kFollowers);
  if (z < -20 && !hasCopy2) CopySelf(2, kFollowers);
}

void CharactorMove::CopySelf(int32_t index, int32_t count) {
  // Round 2 clears hasCopy1 again, which starts nothing: beyond -20 the band of round 1 is already
  // passed.
  hasCopy1 = index == 1;
  hasCopy2 = index == 2;
  for (int32_t made = 0; made < count; ++made) {
    // A draw of 0.25 gives -1.
    const float aside = CUtils::NextFloat(Engine::PerEngine<PseudoRandom>()) * 4 - 2;
    const Ref<Engine::SceneObject> copy = Owner()->Copy(GetTransform()->Parent());
    copy->GetTransform()->SetPosition(GetTransform()->Position() + Engine::Vector3(aside, 0, 0));
  }
}

}  // namespace QuarnCore::Client::Runner
