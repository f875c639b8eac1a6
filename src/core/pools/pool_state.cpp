#include "core/pools/pool_state.h"

#include <algorithm>

#include "core/errors.h"
#include "core/log/logger.h"
#include "core/pools/object_pool.h"

namespace QuarnCore {

void LoanBase::GiveBack() {
  std::unique_ptr<PoolElement> element(std::exchange(element_, nullptr));
  given_back_ = true;
  PoolState& home = *element->home_;
  home.Return(std::move(element));
}

void LoanBase::GiveBackQuietly() noexcept {
  try {
    GiveBack();
  } catch (...) {
    Log::LoggerFactory::GetLogger("ObjectPool")->Error(std::current_exception());
  }
}

std::unique_lock<std::mutex> PoolState::Lock() const {
  std::unique_lock<std::mutex> lock(mutex_, std::defer_lock);
  if (shared_) lock.lock();
  return lock;
}

PoolState::Stack& PoolState::StackOfThisThread() {
  const std::thread::id self = shared_ ? std::this_thread::get_id() : std::thread::id();
  for (Stack& stack : stacks_) {
    if (stack.owner == self) return stack;
  }
  // Threads come and go: an empty stack of another one is taken over.
  const auto unused = std::find_if(stacks_.begin(), stacks_.end(), [](const Stack& stack) { return !stack.top; });
  Stack& stack = unused != stacks_.end() ? *unused : stacks_.emplace_back();
  stack.owner = self;
  return stack;
}

PoolElement* PoolState::Take() {
  const auto lock = Lock();
  if (count_ == 0) return nullptr;
  Stack* stack = &StackOfThisThread();
  if (!stack->top) stack = &*std::find_if(stacks_.begin(), stacks_.end(), [](const Stack& each) { return each.top; });
  --count_;
  return std::exchange(stack->top, stack->top->below_);
}

PoolElement* PoolState::Get(Create create, const void* context) {
  const bool pooling = !shared_ || ObjectPool<>::EnableObjectPool;
  if (PoolElement* resting = pooling ? Take() : nullptr) {
    if (shared_) ObjectPool<>::RecordOutPool(resting->Type());
    return resting;
  }
  PoolElement* made = create(context);
  made->home_ = shared_from_this();
  if (shared_ && pooling) ObjectPool<>::RecordAlloc(made->Type());
  return made;
}

void PoolState::Return(std::unique_ptr<PoolElement> element) {
  if (closed_) return;
  if (on_release_) on_release_(*element);
  const bool shared = shared_;
  if (shared && !ObjectPool<>::EnableObjectPool) return;
  const std::type_info& type = element->Type();
  {
    const auto lock = Lock();
    if (closed_) return;
    const int32_t most = shared ? ObjectPool<>::MaxObjectCount.load() : 0;
    if (most < 1 || count_ < most) {
      Stack& stack = StackOfThisThread();
      element->below_ = stack.top;
      stack.top = element.release();
      ++count_;
    }
  }
  // From here on another thread may have ended this state.
  if (shared) element ? ObjectPool<>::RecordDropPool(type) : ObjectPool<>::RecordInPool(type);
}

void PoolState::Return(LoanBase& loan) {
  if (!loan.element_) {
    if (!loan.given_back_) throw NullReferenceError("There is no object to release to the pool.");
    throw InvalidOperationError("Internal error. Trying to destroy object that is already released to pool.");
  }
  if (loan.element_->home_.get() != this) throw InvalidCastError("The object is not an element of this pool.");
  loan.GiveBack();
}

void PoolState::Clear() {
  std::vector<Stack> dropped;
  {
    const auto lock = Lock();
    dropped.swap(stacks_);
    count_ = 0;
  }
  for (const Stack& stack : dropped) {
    for (PoolElement* element = stack.top; element;) delete std::exchange(element, element->below_);
  }
}

int32_t PoolState::Count() const {
  const auto lock = Lock();
  return count_;
}

void PoolState::Close() {
  {
    const auto lock = Lock();
    closed_ = true;
  }
  Clear();
}

}  // namespace QuarnCore
