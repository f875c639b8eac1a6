#include "zone/mirror/driver/abstract_battle.h"

#include "core/log/logger.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Game3D::Slave {

AbstractBattle::AbstractBattle(Ref<Editor::EditorTemplates> datas)
    : DataRoot(std::move(datas)), layer_(ZoneSlaveFactory::Factory().CreateClientZoneLayer(DataRoot, this)) {}

// The mirror may be held longer, and must not send to a driver that is gone.
AbstractBattle::~AbstractBattle() {
  layer_->LayerClient = nullptr;  // nor may an agent that ends now: the derived driver is gone already
  layer_->Dispose();
}

void AbstractBattle::Disposing() {
  counted_.Dispose();
  tasks_.Clear();
  layer_->Dispose();
}

void AbstractBattle::QueueTask(BattleTask task) {
  if (!IsDisposed()) tasks_.Enqueue(std::move(task));
}

void AbstractBattle::Update() {
  tasks_.ProcessMessages([&](const BattleTask& task) {
    if (!IsDisposed()) layer_->Guarded([&] { task(*this); });
  });
  layer_->Update();
}

}  // namespace QuarnCore::Game3D::Slave
