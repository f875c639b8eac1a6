-- What rises from a unit: 1 is a hit, 2 a critical one, 3 healing. The prefixes begin names in "battleMain_res".
return {
  _key_ = {"ID", "Type", "Anim", "selfNumPrefix", "enemyNumPrefix", "selfPrefix_CN", "enemyPrefix_CN", "selfSuffix_CN",
           "enemySuffix_CN", "selfWord_CN", "enemyWord_CN"},
  {1, 1, "rise", "hit", "hit", "", "", "", "", "", ""},
  {2, 1, "rise", "hit", "hit", "", "", "", "", "", ""},
  {3, 1, "rise", "heal", "heal", "", "", "", "", "", ""},
}
