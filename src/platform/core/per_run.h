#pragma once

#include <optional>
#include <utility>

namespace platform {

/// Resets every PerRun value of the current RunState. Each new Runtime calls it.
void ResetPerRun();

/// A static pointer with a separate value in each RunState. It is null in a new RunState.
class RunPointer {
 public:
  constexpr RunPointer() = default;
  RunPointer(const RunPointer&) = delete;

  void* Get() const { return value; }
  RunPointer& operator=(void* pointer) {
    if (!isListed) List();
    value = pointer;
    return *this;
  }
  explicit operator bool() const { return value != nullptr; }

 protected:
  enum class Lasts { Run, State };
  using Destroyer = void (*)(void*);
  void Own(void* made, Destroyer destroy, Lasts lasts);
  void Forget();  // for a static value that is itself destroyed

 private:
  friend class RunState;
  void List();

  void* value = nullptr;
  bool isListed = false;
};

/// A static value that exists once in each RunState. Every new Runtime resets it to its initial value. It is created at
/// its first use, so static objects can use each other in any order.
template <class T>
class PerRun final : RunPointer {
 public:
  constexpr PerRun() = default;
  constexpr PerRun(T initial) : initial(std::move(initial)) {}
  ~PerRun() {
    if (!RunPointer::Get()) return;
    void* last = RunPointer::Get();
    Forget();
    Destroy(last);
  }

  T& Get() {
    if (!RunPointer::Get()) Own(Make(), Destroy, Lasts::Run);
    return *static_cast<T*>(RunPointer::Get());
  }
  const T& Get() const { return const_cast<PerRun&>(*this).Get(); }
  T& operator*() { return Get(); }
  T* operator->() { return &Get(); }
  operator T&() { return Get(); }
  operator const T&() const { return Get(); }
  PerRun& operator=(T other) {
    Get() = std::move(other);
    return *this;
  }

 private:
  T* Make() const {
    if constexpr (std::is_copy_constructible_v<T>) {
      if (initial) return new T(*initial);
    }
    return new T();
  }
  static void Destroy(void* made) { delete static_cast<T*>(made); }

  std::optional<T> initial;
};

/// A static value that exists once in each RunState, and that a new Runtime does not reset. It is created at its first
/// use. In the RunState that the program starts with, it is never destroyed: other static objects can use it to the
/// end.
template <class T>
class PerRunState final : RunPointer {
 public:
  constexpr PerRunState() = default;
  T& operator*() {
    if (!Get()) Own(new T(), [](void* made) { delete static_cast<T*>(made); }, Lasts::State);
    return *static_cast<T*>(Get());
  }
  T* operator->() { return &**this; }
};

}  // namespace platform
