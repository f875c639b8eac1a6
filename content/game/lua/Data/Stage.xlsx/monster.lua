-- The monsters of each stage. Their slots go on where those of the heroes end.
return {
  _key_ = {"StageId", "Slot", "TemplateId"},
  {10101, 6, 201},
  {10101, 7, 201},
  {10101, 8, 202},
  {10101, 9, 202},
  {10101, 10, 203},
}
