#pragma once

#include <string>

#include "engine/scene/component.h"
#include "resources/assets/names.h"

namespace AssetMgr {

// A component of which one lives at a time.
template <class T>
class SceneSingleton : public Engine::Component {
 public:
  // The live one, or none.
  static Ref<T> instance() { return Engine::RefTo(static_cast<T*>(live_)); }

 protected:
  // For OnCreate: an error for a second one, which then takes no part.
  void BecomeInstance(const std::string& className) {
    if (live_) {
      SetEnabled(false);
      throw InvalidOperationError(className + " must be singleton");
    }
    live_ = this;
  }
  // For OnDestroy. A successor keeps its place.
  void CeaseToBeInstance() {
    if (live_ == this) live_ = nullptr;
  }

 private:
  static inline SceneSingleton* live_ = nullptr;
};

}  // namespace AssetMgr
