/*
 * Erases the type of a value: a constructor moves it into a typed box on the heap, and later calls
 * reach it through the virtual methods of the box's base. Reading it back needs the exact type,
 * while comparing, hashing and printing do not. Empty is a valid state: it equals another empty
 * one, hashes to 0 and prints as an empty text.
 */
#pragma once

#include <memory>

#include "platform/core/errors.h"
#include "platform/core/text.h"

namespace platform {

/// Holds a value of any type, or nothing. Copies share one box, which never changes.
class Boxed {
 public:
  Boxed() = default;
  Boxed(std::nullptr_t) {}
  // Stores a std::string instead of the pointer, so equality and hash go by the characters.
  Boxed(const char* text) : Boxed(std::string(text)) {}
  Boxed(std::string_view text) : Boxed(std::string(text)) {}
  template <class T, class = std::enable_if_t<!std::is_same_v<T, Boxed>>>
  Boxed(T value) : box(std::make_shared<Box<T>>(std::move(value))) {}

  explicit operator bool() const { return box != nullptr; }
  template <class T>
  bool Is() const {
    // Only the exact type matches: Boxed(5) holds an int, so Is<long>() is false and As<long>()
    // throws. Asking for a base class of the stored type fails, too.
    return box && box->Type() == typeid(T);
  }
  template <class T>
  const T& As() const {  // throws InvalidCastError for another type or an empty box
    if (!Is<T>()) ThrowInvalidCast(box ? box->Type() : typeid(nullptr), typeid(T));
    // The cast itself checks nothing and relies on the test above. The reference is valid while
    // some copy still holds the box.
    return static_cast<const Box<T>&>(*box).Value;
  }

  bool Same(const Boxed& other) const { return box == other.box; }  // the same box
  friend bool operator==(const Boxed& a, const Boxed& b) {          // equal contents
    // A box equals itself without asking the value, so copies of a boxed NaN are equal, but two
    // separately boxed NaNs are not.
    return a.box == b.box || (a.box && b.box && a.box->Type() == b.box->Type() && a.box->Equals(*b.box));
  }
  std::size_t Hash() const { return box ? box->Hash() : 0; }
  std::string ToText(std::string_view format = {}, const Culture& culture = Culture::Invariant()) const {
    return box ? box->Text(format, culture) : std::string();
  }

 private:
  struct AnyBox {
    virtual ~AnyBox() = default;
    virtual const std::type_info& Type() const = 0;
    virtual bool Equals(const AnyBox& other) const = 0;  // `other` has the same type
    virtual std::size_t Hash() const = 0;
    virtual std::string Text(std::string_view format, const Culture& culture) const = 0;
  };
  template <class T>
  struct Box final : AnyBox {
    explicit Box(T value) : Value(std::move(value)) {}
    const std::type_info& Type() const override { return typeid(T); }
    bool Equals(const AnyBox& other) const override {
      if constexpr (requires(const T& t) { static_cast<bool>(t == t); }) {
        return Value == static_cast<const Box&>(other).Value;
      } else {
        return this == &other;
      }
    }
    std::size_t Hash() const override {  // equal contents need equal hashes
      if constexpr (requires(const T& t) { std::hash<T>()(t); }) {
        return std::hash<T>()(Value);
      } else {
        // All values of such a type share one hash, which keeps the rule above at the price of
        // collisions.
        return Type().hash_code();
      }
    }
    std::string Text(std::string_view format, const Culture& culture) const override {
      return platform::ToText(Value, format, culture);
    }
    const T Value;
  };

  std::shared_ptr<const AnyBox> box;
};

template <>
struct KindFor<Boxed> : PlainKind<Boxed> {};

}  // namespace platform

template <>
struct std::hash<platform::Boxed> {
  std::size_t operator()(const platform::Boxed& value) const { return value.Hash(); }
};
