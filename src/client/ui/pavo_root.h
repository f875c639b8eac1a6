#pragma once

#include "client/ui/pavo_types.h"
#include "engine/scene/component.h"
#include "engine/ui/widgets/group.h"

namespace QuarnCore::Client {

// The five layers that windows lie on, lowest first.
class PavoRoot final : public Engine::Component {
 public:
  // Built at the first use, on the scene object "PavoGUIRootCache".
  static Ref<PavoRoot> Instance();
  // The design size, for scripts.
  static inline Engine::Vector2 ScaleFator{1080, 1920};

  Ref<Engine::Ui::Group> LowestRoot, LowRoot, HudRoot, NormalRoot;
  // Named "TopRoot": it takes the TOP windows, and never a popup.
  Ref<Engine::Ui::Group> PopRoot;

  // On top of its layer. A popup is shown beside `Target`, or in the middle without one. `win` is not used.
  void SetRoot(const Ref<Engine::Ui::Group>& component, PavoUIType type, const Ref<Engine::Ui::Group>& win,
               const Ref<Engine::Ui::Widget>& Target);

  QUARN_DESCRIBED(PavoRoot);
};

}  // namespace QuarnCore::Client
