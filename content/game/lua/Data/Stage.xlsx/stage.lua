-- TemplateId is the scene, StageBackground a component of the package "scenery".
return {
  _key_ = {"Id", "Name", "TemplateId", "StageBackground"},
  [10101] = {10101, "The Old Stones", 1001, "meadow"},
}
