/*
 * Defines a family of exceptions with a common base, and small checked operations that throw them:
 * list access, reference casts and integer division. An error owns its message and can carry the
 * exception that caused it. Catching a base also catches what derives from it, so ArgumentError
 * covers null, range and duplicate key errors.
 */
#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

namespace platform {

/// Base of all exceptions of the system.
class Error : public std::exception {
 public:
  explicit Error(std::string text = {}, std::exception_ptr inner = nullptr);

  const std::string& Message() const { return message; }
  std::exception_ptr Inner() const { return inner; }
  std::string ToText() const;  // "IndexError: 7 of 3"
  // The pointer refers to the message inside this exception, so it is valid only while the
  // exception lives.
  const char* what() const noexcept override { return message.c_str(); }

 private:
  std::string message;
  std::exception_ptr inner;
};

struct NullReferenceError : Error {
  using Error::Error;
};
struct IndexError : Error {
  using Error::Error;
};
struct KeyNotFoundError : Error {
  using Error::Error;
};
struct InvalidCastError : Error {
  using Error::Error;
};
struct InvalidOperationError : Error {
  using Error::Error;
};
struct FormatError : Error {
  using Error::Error;
};
struct OverflowError : Error {
  using Error::Error;
};
struct DivideByZeroError : Error {
  using Error::Error;
};
struct NotSupportedError : Error {
  using Error::Error;
};
struct NotImplementedError : Error {
  using Error::Error;
};
struct IoError : Error {
  using Error::Error;
};
struct AccessDeniedError : Error {
  using Error::Error;
};
struct ArgumentError : Error {
  using Error::Error;
};
struct ArgumentNullError : ArgumentError {
  using ArgumentError::ArgumentError;
};
struct ArgumentRangeError : ArgumentError {
  using ArgumentError::ArgumentError;
};
struct DuplicateKeyError : ArgumentError {
  using ArgumentError::ArgumentError;
};

/// "Type: message" of any exception; works inside and outside of catch blocks.
std::string DescribeError(std::exception_ptr error);
std::string DescribeError(const std::exception& error);

// Defined outside of the templates that throw them, to keep these small.
[[noreturn]] void ThrowNullReference(std::string_view what);
[[noreturn]] void ThrowIndexError(std::ptrdiff_t index, std::size_t size);
[[noreturn]] void ThrowInvalidCast(const std::type_info& from, const std::type_info& to);

// Returns exactly what the list's operator[] returns, so an element of a vector comes back as a
// reference that can be assigned to.
template <class List>
decltype(auto) At(List&& list, std::ptrdiff_t index) {
  // With size 3, the indexes 3 and -1 both throw; an empty list throws for every index.
  if (index < 0 || static_cast<std::size_t>(index) >= std::size(list)) ThrowIndexError(index, std::size(list));
  return list[static_cast<std::size_t>(index)];
}

template <class T, class From>
T& Cast(From& object) {
  // The pointer form of dynamic_cast yields null on failure instead of std::bad_cast, so a
  // mismatch ends in InvalidCastError.
  if (auto* found = dynamic_cast<T*>(&object)) return *found;
  ThrowInvalidCast(typeid(object), typeid(T));
}

template <class Integer>
Integer Divide(Integer a, Integer b) {
  if (b == 0) throw DivideByZeroError("division by zero");
  if constexpr (std::is_signed_v<Integer>) {
    // The smallest signed number has no positive counterpart, and dividing it by -1 is undefined.
    // The unsigned subtraction wraps instead: for a 32-bit -2147483648 the result is -2147483648
    // again.
    if (b == -1) return static_cast<Integer>(0 - static_cast<std::make_unsigned_t<Integer>>(a));
  }
  return a / b;
}

/// Runs a function when the scope is left, also by an exception.
template <class F>
class [[nodiscard]] ScopeExit {
 public:
  explicit ScopeExit(F function) : function(std::move(function)) {}
  // Destructors are noexcept by default, so the function must not throw: that would end the
  // program.
  ~ScopeExit() { function(); }
  ScopeExit(const ScopeExit&) = delete;
  ScopeExit& operator=(const ScopeExit&) = delete;

 private:
  F function;
};

}  // namespace platform
