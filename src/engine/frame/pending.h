#pragma once

namespace QuarnCore::Engine {

// Something that ends in a later frame, such as a request or a tween. A routine can `co_await` a Ref to it.
class Pending {
 public:
  virtual ~Pending() = default;
  virtual bool IsDone() = 0;
};

}  // namespace QuarnCore::Engine
