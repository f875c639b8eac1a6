#pragma once

#include "core/collections/array_list.h"
#include "zone/data/templates/template_data.h"

namespace QuarnCore::GameData::Zone {

namespace ZoneEditor {
struct UnitEvent;
}

// Scripted events that run for each unit whose template lists this one's id.
struct UnitEventTemplate : ITemplateData {
  int32_t ID = 0;
  Text Name;
  bool IsDuplicating = false;  // the trigger supports several instances at once
  Ref<ArrayList<Ref<ZoneEditor::UnitEvent>>> Events = New<ArrayList<Ref<ZoneEditor::UnitEvent>>>();

  int32_t TemplateID() const override { return ID; }
  Text TemplateName() const override { return Name; }
  // The first of exactly that name, or none.
  Ref<ZoneEditor::UnitEvent> GetEvent(const Text& name) const;

  QUARN_RECORD(UnitEventTemplate);
};

}  // namespace QuarnCore::GameData::Zone
