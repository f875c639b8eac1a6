#pragma once

#include <string>
#include <vector>

#include "gameevent/events/declarations.h"
#include "reflection/type.h"

namespace QuarnCore::GameEvent {

class BaseEvent;

// What the event classes of the process declare. Filled once, by the manager factory; then read from any thread.
struct Decorator {
  struct DeclaredField {
    const FieldInfo* Field;
    EventFieldAttribute Declaration;
  };

  struct ArgumentOutputCollect {
    // A list is addressed and sorted by index while none of its fields is named, else by name.
    bool ArgIndex = true;
    bool OutputIndex = true;
    Text Category;
    std::vector<DeclaredField> Arg;
    std::vector<DeclaredField> Output;

    bool IsSyncEvent() const { return Category && Category->ends_with("Sync"); }
    bool IsListenEvent() const { return Category && Category->ends_with("Listen"); }
  };

  // Reads every registered event class, then gives the messages their type ids. A second scan is a DuplicateKeyError.
  static void Collect();
  // What one class declares. An indexed argument behind a named one is a NotSupportedError.
  static ArgumentOutputCollect Read(const Type& type);

  // Null for what the scan did not see.
  static const ArgumentOutputCollect* Get(const Type& type);
  static const Type* GetType(const std::string& fullName);
  static bool IsSyncEvent(const BaseEvent& e);
};

}  // namespace QuarnCore::GameEvent
