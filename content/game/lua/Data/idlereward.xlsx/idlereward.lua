-- The idle battle of each stage. NpcGroup has a number for each entry of the scene's spawners.
return {
  _key_ = {"StageId", "TemplateId", "StageBackground", "NpcGroup"},
  [10101] = {10101, 90002, "meadow", {1}},
}
