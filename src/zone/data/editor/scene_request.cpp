/*
 * Describes for streaming the two requests by which an editor has the scene add or update an
 * object, and their two replies. Each reply has the id that follows its request's: 0x1301 is
 * answered by 0x1302, and 0x1303 by 0x1304.
 */
#include "zone/data/editor/scene_request.h"

#include "zone/data/messages/wire_forms.h"
#include "zone/data/scene/scene_objects.h"

namespace QuarnCore::GameData::Zone::ZoneEditor::SceneRequest {

QUARN_DESCRIBE_STREAMED(ReqAddObject) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneRequest.ReqAddObject", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1301));
  // Names the OrNone form explicitly; ReqUpdateObject leaves the same Ref type to the default, so
  // changing one does not change the other.
  QUARN_FIELD(Data, WireAs::OrNone());
}

QUARN_DESCRIBE_STREAMED(RspAddObject) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneRequest.RspAddObject", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1302));
  QUARN_FIELD(ObjectName);
}

QUARN_DESCRIBE_STREAMED(ReqUpdateObject) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneRequest.ReqUpdateObject", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1303));
  QUARN_FIELD(Data);
  QUARN_FIELD(FieldName);
}

QUARN_DESCRIBE_STREAMED(RspUpdateObject) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneRequest.RspUpdateObject", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x1304));
  QUARN_FIELD(ObjectName);
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor::SceneRequest
