#include "core/in_force.h"

#include <gtest/gtest.h>

#include <string>

namespace QuarnCore {
namespace {

class Greeter : public Replaceable<Greeter> {
 public:
  static Greeter& Instance();
  virtual std::string Greet() const { return "hello"; }
};

Greeter& Greeter::Instance() {
  return CurrentOr<Greeter>();
}

class Loud : public Greeter {
 public:
  explicit Loud(std::string& seen) : seen_(seen) { seen_ += Instance().Greet() + " "; }
  ~Loud() override { seen_ += Instance().Greet(); }
  std::string Greet() const override { return "HELLO"; }

 private:
  std::string& seen_;
};

TEST(InForceTest, TheLastOneIsInForceOnlyWhileItIsComplete) {
  std::string seen;
  Greeter& usual = Greeter::Instance();
  {
    const InForce<Loud> loud(seen);
    EXPECT_EQ(Greeter::Instance().Greet(), "HELLO");
    {
      const InForce<Greeter> later;
      EXPECT_EQ(&Greeter::Instance(), &later);
    }
    EXPECT_EQ(&Greeter::Instance(), &usual);
    const InForce<Greeter> last;
    Greeter::SetInstance(usual);
  }
  EXPECT_EQ(seen, "hello hello");
  EXPECT_EQ(&Greeter::Instance(), &usual);
}

}  // namespace
}  // namespace QuarnCore
