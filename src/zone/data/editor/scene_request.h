#pragma once

#include "zone/data/editor/editor_fwd.h"

// The editor asks the scene to add or update an object, and gets the object's name back.
namespace QuarnCore::GameData::Zone::ZoneEditor::SceneRequest {

struct ReqAddObject : IO::IExternalizable {
  Ref<SceneObjectData> Data;

  QUARN_STREAMED(ReqAddObject);
};

struct RspAddObject : IO::IExternalizable {
  Text ObjectName;

  QUARN_STREAMED(RspAddObject);
};

struct ReqUpdateObject : IO::IExternalizable {
  Ref<SceneObjectData> Data;
  Text FieldName;  // that changed

  QUARN_STREAMED(ReqUpdateObject);
};

struct RspUpdateObject : IO::IExternalizable {
  Text ObjectName;

  QUARN_STREAMED(RspUpdateObject);
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor::SceneRequest
