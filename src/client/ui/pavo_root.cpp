/*
 * Builds the window layers once per engine, on an object that survives scene loads, and puts
 * windows on them. Instance adds the layers to the UI root from lowest to highest, and that order
 * decides which covers which. SetRoot then picks a layer by window type, or shows a popup on the
 * UI root itself.
 */
#include "client/ui/pavo_root.h"

#include "engine/frame/per_engine.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/root.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

namespace Ui = Engine::Ui;

QUARN_DESCRIBE(PavoRoot) {
  d.Class("PavoRoot", Base<Engine::Component>);
}

namespace {

Ref<Ui::Group> AddLayer(std::string name) {
  const auto layer = New<Ui::Group>();
  layer->Name = std::move(name);
  Ui::Root::Current()->Add(layer);
  return layer;
}

}  // namespace

Ref<PavoRoot> PavoRoot::Instance() {
  struct Holder {
    Ref<PavoRoot> instance;
  };
  Ref<PavoRoot>& root = Engine::PerEngine<Holder>().instance;
  if (root) return root;
  const auto object = Engine::SceneObject::Create("PavoGUIRootCache");
  object->SurvivesSceneLoads = true;
  root = object->Add<PavoRoot>();
  root->LowestRoot = AddLayer("LowestRoot");
  root->LowRoot = AddLayer("LowRoot");
  root->HudRoot = AddLayer("HudRoot");
  root->NormalRoot = AddLayer("NormalRoot");
  root->PopRoot = AddLayer("TopRoot");
  return root;
}

void PavoRoot::SetRoot(const Ref<Ui::Group>& component, PavoUIType type, const Ref<Ui::Group>&,
                       const Ref<Ui::Widget>& Target) {
  if (type >= PavoUIType::LOWEST && type <= PavoUIType::TOP) {
    const Ref<Ui::Group> layers[] = {LowestRoot, LowRoot, HudRoot, NormalRoot, PopRoot};
    // The type is the index, so the array must keep the order of the enum from LOWEST to TOP.
    layers[static_cast<size_t>(type)]->Add(component);
  } else if (type == PavoUIType::POP) {
    Ui::Root::Current()->ShowPopup(component, Target);
    // A 600 by 400 popup on a 1080 by 1920 root lands at 240, 760.
    if (!Target) component->Position = (Ui::Root::Current()->Size() - component->Size()) / 2;
  }
}

}  // namespace QuarnCore::Client
