/*
 * Puts the types that the serializer knows through writing, reading, copying, lookup by name and
 * damaged input. The sweeps run over AllTypes of one shared registry, so a newly registered type
 * is covered without a change here. CheckTravels makes the round trip and takes the bytes from
 * Written as its measure of equality, so the types need no comparison of their own.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "geometry/vectors/vector3.h"
#include "geometry/vectors/vector4.h"
#include "io/codec/clone_utils.h"
#include "io/memory_streams.h"
#include "protocol/client/session.h"
#include "protocol/data/item_type.h"
#include "protocol/protocol_types.h"
#include "protocol/serializer.h"
#include "reflection/access/reflection_util.h"
#include "support/io/damage.h"
#include "support/io/random_objects.h"

namespace Tabrine::Core {
namespace {

using namespace QuarnCore;

// The streams are handed the address of this registry, so it is a static that outlives them.
const Serializer& Registry() {
  static const Serializer registry;
  return registry;
}

std::string Written(const Ref<Object>& object) {
  IO::MemoryOutputStream output(&Registry());
  output.PutObj(object);
  const auto bytes = output.Buffer()->Bytes();
  return std::string(bytes.begin(), bytes.end());
}

// Reading and writing gives the bytes again, and so does a copy, which shares no part with its source.
void CheckTravels(const Ref<Object>& object) {
  IO::MemoryOutputStream output(&Registry());
  output.PutObj(object);
  const std::string bytes = Written(object);

  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), &Registry());
  const auto read = input.GetObj<Object>();
  // Bytes left over would mean that reader and writer disagree on the length, even if the object
  // looks right.
  ASSERT_EQ(input.Position(), input.Length());
  ASSERT_EQ(&read->RuntimeType(), &object->RuntimeType());
  ASSERT_EQ(Written(read), bytes);

  const auto copy = IO::CloneUtils::Clone(Registry(), object);
  ASSERT_EQ(&copy->RuntimeType(), &object->RuntimeType());
  ASSERT_EQ(Written(copy), bytes);
  // Ordered sets, because set_intersection needs both ranges sorted.
  std::set<const void*> parts, copied, shared;
  QuarnCore::Test::CollectParts(object, parts);
  QuarnCore::Test::CollectParts(copy, copied);
  std::ranges::set_intersection(parts, copied, std::inserter(shared, shared.end()));
  ASSERT_TRUE(shared.empty());
}

TEST(ProtocolCodec, EveryTypeTravelsAndIsCopied) {
  QuarnCore::Test::RandomObjects random(Registry(), 7);
  ASSERT_FALSE(Registry().AllTypes().empty());
  for (const IO::TypeCodec* codec : Registry().AllTypes()) {
    SCOPED_TRACE(codec->MessageType.FullName());
    CheckTravels(IO::TypeCodec::Create(codec->MessageType));
    for (int i = 0; i < 3; ++i) CheckTravels(random.Make(codec->MessageType));
    // An ASSERT that fails in CheckTravels leaves that function alone, so the loop has to look for
    // the failure itself before it goes on.
    if (testing::Test::HasFailure()) return;
  }
}

TEST(ProtocolCodec, EveryTypeIsFoundByNameAfterTheStart) {
  // Has to come before the lookups, which go by name and not through the registry.
  Reflection::ReflectionUtil::RegistAssembly(ProtocolTypes());
  for (const IO::TypeCodec* codec : Registry().AllTypes()) {
    ASSERT_EQ(Reflection::ReflectionUtil::GetType(codec->MessageType.FullName()), &codec->MessageType);
  }
  for (const Type* other :
       {&TypeOf<Geometry::Vector3>(), &TypeOf<Geometry::Vector4>(), &TypeOf<Core::Data::ItemType>()}) {
    EXPECT_EQ(Reflection::ReflectionUtil::GetType(other->FullName()), other) << other->FullName();
  }

  // Neither stream gets a serializer here, so the class of the notify has to be found without one.
  IO::MemoryOutputStream output;
  output.PutData(Any(New<Core::Protocol::Client::KickPlayerNotify>()));
  output.SetPosition(0);
  EXPECT_TRUE(
      IO::MemoryInputStream(output.Buffer(), nullptr).GetData().Is<Ref<Core::Protocol::Client::KickPlayerNotify>>());
}

// Whatever the bytes are, reading them ends, with an object or an error. Some damage is only another value.
TEST(ProtocolCodec, DamagedBytesEndInAnObjectOrAnError) {
  QuarnCore::Test::RandomObjects random(Registry(), 11);
  // One generator with a fixed seed serves the whole loop: the damage varies from type to type and
  // is the same on the next run.
  std::mt19937 damage(13);
  size_t refused = 0;
  for (const IO::TypeCodec* codec : Registry().AllTypes()) {
    const std::string sound = Written(random.Make(codec->MessageType));
    IO::MemoryOutputStream output(&Registry());
    output.PutRawData(IO::Damaged({sound.begin(), sound.end()}, damage));
    output.SetPosition(0);
    IO::MemoryInputStream input(output.Buffer(), &Registry());
    try {
      input.GetObj<Object>();
    } catch (const Exception&) {
      ++refused;
    }
  }
  // With 100 types, 26 to 89 refusals pass. Fewer would mean that the damage hardly reaches the
  // readers, more that hardly any input gets through as another value.
  const size_t inputs = Registry().AllTypes().size();
  EXPECT_GT(refused, inputs / 4);
  EXPECT_LT(refused, inputs * 9 / 10);
}

}  // namespace
}  // namespace Tabrine::Core
