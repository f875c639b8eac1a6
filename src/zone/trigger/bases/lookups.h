#pragma once

#include "zone/trigger/bases/zone_values.h"

namespace QuarnCore::GameData::EventTrigger {

// A value without fields that is a member of the firing's arguments, or one of the zone's registers, or with neither
// always none.
template <class Value>
struct LookupRow : NodeTexts {
  using Result = typename Value::Result;
  Result EventArguments::*argument = nullptr;
  Result ZoneRegisters::*inZone = nullptr;

  constexpr LookupRow(const NodeTexts& texts) : NodeTexts(texts) {}
  constexpr LookupRow(const NodeTexts& texts, Result EventArguments::*member) : NodeTexts(texts), argument(member) {}
  constexpr LookupRow(const NodeTexts& texts, Result ZoneRegisters::*member) : NodeTexts(texts), inZone(member) {}
};

template <class Value>
struct Lookup : Family<Value, LookupRow<Value>> {
  static void DescribeRow(NodeBuilder& d, const LookupRow<Value>& row) { row.Nested(d); }
  typename Value::Result GetValue(const ZoneScope& scope) const override {
    if (this->row->argument) return scope.args.*this->row->argument;
    return this->row->inZone ? scope.Zone().Registers().*this->row->inZone : nullptr;
  }
};

}  // namespace QuarnCore::GameData::EventTrigger
