/*
 * Compares a bare pugixml parse with the framework's steps on the same data: parsing, text to
 * objects, objects to text, and cloning. MakeUnits registers the described types and builds the
 * objects, and UnitsXml turns them into the shared text once. Every benchmark reaches MakeUnits,
 * directly or through UnitsXml, before its first conversion. Count relates all results to the size
 * of that text, so their rates can be compared.
 */
#include <benchmark/benchmark.h>

#include <pugixml.hpp>

#include "core/collections/array_list.h"
#include "data/xml/xml_util.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Xml {
namespace {

enum class Shape : int32_t { Round, Fan };
// An enum cannot have a member function, so the unused pointer parameter ties this overload to
// Shape.
template <class D>
void Describe(D& d, Shape*) {
  d.Enum("Bench.Shape");
  d.Value("Round", Shape::Round);
  d.Value("Fan", Shape::Fan);
}

// The defaults give one field of each common kind: whole number, fraction, enum, flag and text.
// MakeUnits leaves them as they are.
struct Attack : Object {
  int32_t FrameMS = 120;
  float Range = 2.5f;
  Shape Form = Shape::Fan;
  bool CanBlock = true;
  Text Effect = "fx_sword_light_01";

  const Type& RuntimeType() const override { return TypeOf<Attack>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Bench.Attack", Base<Object>, Mark::Data);
    d.Field("FrameMS", &Attack::FrameMS);
    d.Field("Range", &Attack::Range);
    d.Field("Form", &Attack::Form);
    d.Field("CanBlock", &Attack::CanBlock);
    d.Field("Effect", &Attack::Effect);
  }
};

struct Unit : Object {
  int32_t ID = 0;
  Text Name = "Swordsman of the northern gate";
  int32_t MaxHP = 12000;
  float MoveSpeed = 4.25f;
  float BodySize = 0.5f;
  // Too large for 32 bits, so the conversion of wide integers is covered.
  int64_t Power = 1234567890123;
  // Null until MakeUnits assigns a list.
  Ref<ArrayList<Ref<Attack>>> Attacks;

  const Type& RuntimeType() const override { return TypeOf<Unit>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Bench.Unit", Base<Object>, Mark::Data);
    d.Field("ID", &Unit::ID);
    d.Field("Name", &Unit::Name);
    d.Field("MaxHP", &Unit::MaxHP);
    d.Field("MoveSpeed", &Unit::MoveSpeed);
    d.Field("BodySize", &Unit::BodySize);
    d.Field("Power", &Unit::Power);
    d.Field("Attacks", &Unit::Attacks);
  }
};

const Module kModule{"Bench", {&TypeOf<Shape>, &TypeOf<Attack>, &TypeOf<Unit>}};
using Units = Ref<ArrayList<Ref<Unit>>>;

// Builds 2000 units with four attacks each, 10,000 described objects besides the lists. Only the
// ID differs between units. The module is registered again at every call.
Units MakeUnits() {
  Reflection::ReflectionUtil::RegistAssembly(kModule);
  auto units = New<ArrayList<Ref<Unit>>>();
  for (int32_t i = 0; i < 2000; ++i) {
    auto unit = New<Unit>();
    unit->ID = i;
    unit->Attacks = New<ArrayList<Ref<Attack>>>();
    for (int32_t k = 0; k < 4; ++k) unit->Attacks->Add(New<Attack>());
    units->Add(unit);
  }
  return units;
}

// The text is made at the first call and kept, so all later calls return the same string.
const std::string& UnitsXml() {
  static const std::string xml = XmlUtil::ObjectToXmlString(Any(MakeUnits()), "units");
  return xml;
}

void Count(benchmark::State& state) {
  state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(UnitsXml().size()));
}

void BareParse(benchmark::State& state) {
  // Fetched before the loop, so that making the text is not timed.
  const std::string& xml = UnitsXml();
  for (auto _ : state) {
    pugi::xml_document doc;
    // load_buffer works on a copy of its own, which leaves the shared text intact for the next
    // iteration.
    benchmark::DoNotOptimize(doc.load_buffer(xml.data(), xml.size()));
  }
  Count(state);
}
BENCHMARK(BareParse)->Unit(benchmark::kMillisecond);

void FromString(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(XmlUtil::FromString(UnitsXml()));
  Count(state);
}
BENCHMARK(FromString)->Unit(benchmark::kMillisecond);

void TextToObjects(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(XmlUtil::XmlTextToObject<Units>(UnitsXml()));
  Count(state);
}
BENCHMARK(TextToObjects)->Unit(benchmark::kMillisecond);

void ObjectsToText(benchmark::State& state) {
  const Units units = MakeUnits();
  for (auto _ : state) benchmark::DoNotOptimize(XmlUtil::ObjectToXmlString(Any(units), "units"));
  Count(state);
}
BENCHMARK(ObjectsToText)->Unit(benchmark::kMillisecond);

void CloneObjects(benchmark::State& state) {
  const Units units = MakeUnits();
  for (auto _ : state) benchmark::DoNotOptimize(XmlUtil::CloneObject(units));
  // Cloning is given the byte count of the XML text too, though that text is not its input, to put
  // it on the same scale.
  Count(state);
}
BENCHMARK(CloneObjects)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace QuarnCore::Xml
