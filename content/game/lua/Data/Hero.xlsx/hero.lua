-- The player's team. Slot is a unit's name in a stage's scene, Figure a component of the package "figures".
return {
  _key_ = {"Slot", "TemplateId", "Figure"},
  {1, 101, "Knight"},
  {2, 102, "Raider"},
  {3, 103, "Archer"},
  {4, 104, "Mage"},
  {5, 105, "Healer"},
}
