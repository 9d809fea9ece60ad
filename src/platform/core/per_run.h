#pragma once

#include <optional>
#include <utility>

namespace platform {

/// Resets every PerRun value. Each new Runtime calls it.
void ResetPerRun();

class PerRunValue {
 protected:
  constexpr PerRunValue() = default;
  PerRunValue(const PerRunValue&) = delete;
  PerRunValue& operator=(const PerRunValue&) = delete;
  ~PerRunValue() = default;
  void Enlist();  // registers the value until the next reset
  void Delist();

 private:
  friend void ResetPerRun();
  virtual void Reset() = 0;
};

/// A static value that every new Runtime resets to its initial value. It is created at its first use, so static objects
/// can use each other in any order.
template <class T>
class PerRun final : PerRunValue {
 public:
  constexpr PerRun() = default;
  constexpr PerRun(T initial) : initial(std::move(initial)) {}
  ~PerRun() {
    if (value) Delist();
  }

  T& Get() {
    if (!value) Make();
    return *value;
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
  void Make() {
    if constexpr (std::is_copy_constructible_v<T>) {
      initial ? value.emplace(*initial) : value.emplace();
    } else {
      value.emplace();
    }
    Enlist();
  }
  void Reset() override { value.reset(); }

  mutable std::optional<T> value;
  std::optional<T> initial;
};

}  // namespace platform
