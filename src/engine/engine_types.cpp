#include "engine/engine_types.h"

#include "engine/audio/sound_source.h"
#include "engine/canvas/canvas_pointer.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/particles.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/world_panel.h"
#include "engine/view/camera.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

const Module& EngineTypes() {
  static const Module module{
      "QuarnCore.Engine",
      {
          &TypeOf<SceneObject>,   &TypeOf<Transform>,       &TypeOf<Camera>,       &TypeOf<Body>,
          &TypeOf<BoxCollider>,   &TypeOf<CapsuleCollider>, &TypeOf<MeshCollider>, &TypeOf<Bounds2D>,
          &TypeOf<ClipPlayer>,    &TypeOf<Animator>,        &TypeOf<Particles>,    &TypeOf<SoundSource>,
          &TypeOf<SoundListener>, &TypeOf<ShapeRenderer>,   &TypeOf<TextMesh>,     &TypeOf<Ui::WorldPanel>,
          &TypeOf<Canvas>,        &TypeOf<CanvasScaler>,    &TypeOf<CanvasRect>,   &TypeOf<CanvasImage>,
          &TypeOf<CanvasText>,    &TypeOf<CanvasToggle>,
      }};
  return module;
}

}  // namespace QuarnCore::Engine
