/*
 * Splits the nodes that yield a value by result type, so a field that needs an integer accepts a
 * constant, a random number or a sum alike. A literal ignores the executor and the arguments and
 * returns what it stores. The functions at the end make such nodes, along with two starting values
 * whose types stay local to other files.
 */
#pragma once

#include <cstdint>

#include "trigger/model/node_bases.h"

// The four families of values that need no zone, and their literals.
namespace QuarnCore::EventTrigger {

struct BooleanValue : AbstractValueOf<bool> {
  // Only declared here: VALUE derives from BooleanValue, which has to be complete first, so the
  // definition follows outside. The other families do the same.
  struct VALUE;
  QUARN_NODE_BASE(BooleanValue);
};
struct IntegerValue : AbstractValueOf<int32_t> {
  struct VALUE;
  QUARN_NODE_BASE(IntegerValue);
};
struct RealValue : AbstractValueOf<float> {
  struct VALUE;
  QUARN_NODE_BASE(RealValue);
};
struct StringValue : AbstractValueOf<SharedText> {
  struct NULL_;  // stored as "NULL"
  struct VALUE;
  QUARN_NODE_BASE(StringValue);
};

struct BooleanValue::VALUE final : BooleanValue {
  bool Value;

  explicit VALUE(bool value = true) : Value(value) {}
  bool GetValue(EventExecutor&, const IEventArguments&) const override { return Value; }
  QUARN_DESCRIBED(VALUE);
};

struct IntegerValue::VALUE final : IntegerValue {
  int32_t Value;

  explicit VALUE(int32_t value = 10) : Value(value) {}
  int32_t GetValue(EventExecutor&, const IEventArguments&) const override { return Value; }
  QUARN_DESCRIBED(VALUE);
};

struct RealValue::VALUE final : RealValue {
  float Value;

  explicit VALUE(float value = 20) : Value(value) {}
  float GetValue(EventExecutor&, const IEventArguments&) const override { return Value; }
  QUARN_DESCRIBED(VALUE);
};

struct StringValue::VALUE final : StringValue {
  SharedText Value;

  explicit VALUE(SharedText value = "") : Value(std::move(value)) {}
  // Hands out the same text object each time, so setting a variable to this literal again counts
  // as no change under IsSameValueObject.
  SharedText GetValue(EventExecutor&, const IEventArguments&) const override { return Value; }
  QUARN_DESCRIBED(VALUE);
};

// Gives no text at all, which SharedText keeps unequal to a text of length zero.
struct StringValue::NULL_ final : StringValue {
  SharedText GetValue(EventExecutor&, const IEventArguments&) const override { return nullptr; }
  QUARN_DESCRIBED(NULL_);
};

// New nodes, above all for the defaults of fields.
Ref<BooleanValue> Literal(bool value);
Ref<IntegerValue> Literal(int32_t value);
Ref<RealValue> Literal(float value);
Ref<StringValue> Literal(const char* value);
Ref<StringValue> Literal(SharedText value);
Ref<StringValue> NullString();
// "true equals true", which a condition starts as.
Ref<BooleanValue> NewBooleanComparison();
// From 0 to 9.
Ref<IntegerValue> NewRandomInt();

}  // namespace QuarnCore::EventTrigger
