#pragma once

#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::ZoneServer {
struct KickedByServerNotifyB2C;
}

namespace QuarnCore::Game3D::Slave {

// Binds one mirror to wherever its zone runs. The view calls BeginUpdate and then Update once a frame, and Dispose at
// the end.
class AbstractBattle : public Disposable, public ILayerZoneListener {
 public:
  using BattleTask = std::function<void(AbstractBattle& bc)>;

  ~AbstractBattle() override;

  static int32_t ActiveZoneLayerCount() { return Counted::Recorder().ActiveCount(); }
  static int32_t AllocZoneLayerCount() { return Counted::Recorder().AllocCount(); }

  Ref<Editor::EditorTemplates> DataRoot;

  LayerZone& Layer() const { return *layer_; }
  const Ref<LayerPlayer>& Actor() const { return layer_->Actor(); }
  int32_t CurrentPing() const { return layer_->CurrentPing(); }

  virtual bool IsNet() const = 0;
  virtual int64_t RecvPackages() const = 0;
  virtual int64_t SendPackages() const = 0;
  // None unless the server has thrown the player out.
  virtual Ref<ZoneServer::KickedByServerNotifyB2C> KickMessage() const = 0;

  // Any thread. The task runs in the next Update, before the mirror applies its messages; its error is logged.
  void QueueTask(BattleTask task);
  virtual void BeginUpdate(int32_t intervalMS) { layer_->BeginUpdate(intervalMS); }
  virtual void Update();

 protected:
  explicit AbstractBattle(Ref<Editor::EditorTemplates> datas);
  void Disposing() override;

 private:
  using Counted = CountedAs<"AbstractBattle">;

  const Ref<LayerZone> layer_;
  MessageQueue<BattleTask> tasks_;
  const Counted counted_;
};

}  // namespace QuarnCore::Game3D::Slave
