#pragma once

#include "zone/data/records/attack_prop.h"
#include "zone/data/records/launch_effect.h"
#include "zone/data/records/launches.h"
#include "zone/data/templates/template_manager.h"

// For the hooks of events that refer to a template's sub-record by its serial number.
namespace QuarnCore::GameData::Zone {

template <class T>
void NoteSerial(const Ref<T>& record, uint32_t& number) {
  if (record) number = record->SerialNumber();
}

// None when the registry has no record of that kind under the number.
template <class T>
void ResolveSerial(const TemplateManager& templates, uint32_t number, Ref<T>& record) {
  record = templates.GetSnData<T>(number);
}

}  // namespace QuarnCore::GameData::Zone
