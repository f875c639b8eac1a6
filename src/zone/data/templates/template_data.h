#pragma once

#include "zone/data/records/func_record.h"

namespace QuarnCore::GameData::Zone {

// The base of all templates, and of scenes. Loaded ones are shared: code that needs a changed one takes a clone.
struct ITemplateData : WithFuncID<IO::IExternalizable>, FuncData::IFuncTemplateData {
  Text EditorPath;  // only carried

  // Unique among the templates of one kind.
  virtual int32_t TemplateID() const = 0;
  int32_t GetID() const { return TemplateID(); }
  Text TemplateIDText() const final;
  // "1001-Knight".
  virtual std::string ToString() const;

  QUARN_RECORD(ITemplateData);

 private:
  Text GetEditorPath() const { return EditorPath; }
  void SetEditorPath(Text value) { EditorPath = std::move(value); }
};

// Orders templates by kind (units, skills, spells, buffs, auras, items, unit events, scenes, others), then by id. None
// comes last.
struct TemplateDataComparer {
  static int32_t Compare(const ITemplateData* x, const ITemplateData* y);
  int32_t operator()(const Ref<ITemplateData>& x, const Ref<ITemplateData>& y) const {
    return Compare(x.get(), y.get());
  }
};

}  // namespace QuarnCore::GameData::Zone
