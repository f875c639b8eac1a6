#pragma once

#include "core/collections/hash_map.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The variables of a zone or a unit. It only keeps them: the owner posts and raises what an operation answers.
class EnvironmentVars {
 public:
  struct Change {
    bool changed = false;  // another value object than before was stored
    bool sync = false;     // and the clients are to know
  };

  Change Add(const Text& key, const Any& value, bool syncToClient);
  // Only of a variable that is there.
  Change Set(const Text& key, const Any& value, bool syncToClient);
  bool TryGet(const Text& key, Any& value) const;
  int32_t List(ArrayList<Ref<Data::EnvironmentVar>>& list) const;
  // Every key, and the values of those that the clients follow.
  Ref<Array<Ref<Zone::ClientStruct::ZoneEnvironmentVar>>> ForClient() const;
  void Clear() { EnvironmentVarMap.Clear(); }
  // Values that could lead to an object of a zone become none; numbers, texts, positions and lists of them stay.
  void ReleaseReferences();

 private:
  HashMap<std::string, Ref<Data::EnvironmentVar>> EnvironmentVarMap;
};

}  // namespace QuarnCore::Game3D::Host
