/*
 * Checks that Dispose runs Disposing once, whether it fails or several threads call it together.
 * Resource counts its releases and can be told to throw.
 */
#include "core/disposable.h"

#include <gtest/gtest.h>

#include <thread>
#include <vector>

#include "core/errors.h"
#include "core/values.h"

namespace QuarnCore {
namespace {

class Resource : public Disposable {
 public:
  // Atomic, so that releases on two threads at once would both be counted.
  std::atomic<int> released{0};
  bool fails = false;

 private:
  void Disposing() override {
    EXPECT_TRUE(IsDisposed());
    ++released;
    if (fails) throw IOError("lost");
  }
};

TEST(Disposable, ReleasesOnceEvenWhenItFails) {
  const auto resource = New<Resource>();
  resource->fails = true;
  EXPECT_TRUE(IsAlive(resource));
  EXPECT_THROW(resource->Dispose(), IOError);
  // The object counted as disposed before Disposing threw, so this call neither retries nor
  // throws.
  resource->Dispose();
  EXPECT_EQ(resource->released, 1);
  EXPECT_FALSE(IsAlive(resource));
  EXPECT_FALSE(IsAlive(Ref<Resource>()));
}

TEST(Disposable, OneOfManyThreadsReleases) {
  for (int round = 0; round < 100; ++round) {
    Resource resource;
    resource.AsSynchronizedDisposing();
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) threads.emplace_back([&] { resource.Dispose(); });
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(resource.released, 1);
  }
}

}  // namespace
}  // namespace QuarnCore
