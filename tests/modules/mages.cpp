#include "reflection/samples.h"

// A code module that the reflection tests load while they run.
namespace QuarnCore::Samples {
namespace {

struct Mage : Hero {
  Ref<ArrayList<Ref<Mage>>> pupils;  // a container that the program itself doesn't know

  int32_t Level() const override { return 7; }
  const Type& RuntimeType() const override { return TypeOf<Mage>(); }
  static void Describe(TypeBuilder& d) {
    d.Class("Samples.Mage", Base<Hero>);
    d.Field("pupils", &Mage::pupils);
  }
};

}  // namespace
}  // namespace QuarnCore::Samples

extern "C" const QuarnCore::Module* QuarnModule() {
  static const QuarnCore::Module module{"Mages, Version=1", {&QuarnCore::TypeOf<QuarnCore::Samples::Mage>}};
  return &module;
}
