/*
 * Builds the texts and the exceptions behind the throw helpers, taking class names from FindClass.
 */
#include "platform/core/errors.h"

#include "platform/core/class_info.h"

namespace platform {

Error::Error(std::string text, std::exception_ptr inner) : message(std::move(text)), inner(std::move(inner)) {}

std::string Error::ToText() const { return DescribeError(*this); }

std::string DescribeError(const std::exception& error) {
  // typeid of a reference to a polymorphic class yields the class of the thrown object, so an
  // IndexError caught as std::exception is still looked up as IndexError.
  return std::string(FindClass(typeid(error)).Name) + ": " + error.what();
}

std::string DescribeError(std::exception_ptr error) {
  try {
    // The object behind an exception_ptr can only be reached by rethrowing it. A null pointer
    // gives an empty text.
    if (error) std::rethrow_exception(error);
    return {};
  } catch (const std::exception& e) {
    return DescribeError(e);
  } catch (...) {
    return "unknown error";
  }
}

void ThrowNullReference(std::string_view what) {
  throw NullReferenceError(std::string(what) + " is null or was destroyed");
}

void ThrowIndexError(std::ptrdiff_t index, std::size_t size) {
  throw IndexError("index " + std::to_string(index) + " is outside a list of size " + std::to_string(size));
}

void ThrowInvalidCast(const std::type_info& from, const std::type_info& to) {
  throw InvalidCastError(std::string(FindClass(from).Name) + " is not a " + std::string(FindClass(to).Name));
}

}  // namespace platform
