#pragma once

#include <cstdint>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace platform {

class FieldVisitor;

/// Base of every class with configured fields: engine objects, components, events, commands.
struct Described {
  virtual ~Described() = default;
  virtual void VisitFields(FieldVisitor&) {}
};

/// The only record of a class. Compare it by address. Other tables about classes use `Index` as their key.
struct ClassInfo {
  const std::type_info& Rtti;
  std::string_view Name;                            // without namespace
  unsigned Index;                                   // 0, 1, 2 ...
  std::int64_t Uid = 0;                             // X::Uid, the number in messages
  Described* (*Make)() = nullptr;                   // from REGISTER
  Described* (*MakeKeyed)(std::int64_t) = nullptr;  // from REGISTER, for classes whose constructor takes a key
  unsigned char FrameCallbacks = 0;                 // see Behaviour::FrameCallbacks

  bool Is(const ClassInfo& base) const;                 // also true for the class itself and for its interfaces
  std::vector<const ClassInfo*> DirectBases() const;    // in the order of their declaration
  static const ClassInfo* Find(std::string_view name);  // null for an unknown name or a class without REGISTER
  static const ClassInfo* FindUid(std::int64_t uid);
  Described* Create() const;  // throws for a class without REGISTER

  ClassInfo(const ClassInfo&) = delete;
  ClassInfo& operator=(const ClassInfo&) = delete;

 private:
  friend ClassInfo& FindClass(const std::type_info&);
  ClassInfo(const std::type_info& rtti, std::string_view name, unsigned index) : Rtti(rtti), Name(name), Index(index) {}
};

ClassInfo& FindClass(const std::type_info&);
void RegisterClass(ClassInfo&);  // makes it known to Find and FindUid
unsigned ClassCount();
const ClassInfo& ClassAt(unsigned index);

template <class T>
const ClassInfo& ClassOf() {
  static const ClassInfo& info = FindClass(typeid(T));
  return info;
}
template <class T>
  requires std::is_polymorphic_v<T>
const ClassInfo& ClassOf(const T& object) {  // the exact class, not that of the reference
  return FindClass(typeid(object));
}

template <class T>
struct ClassLine {
  ClassLine() {
    ClassInfo& info = FindClass(typeid(T));
    if constexpr (std::is_default_constructible_v<T>) {
      info.Make = []() -> Described* { return new T; };
    } else if constexpr (std::is_constructible_v<T, std::int64_t>) {
      info.MakeKeyed = [](std::int64_t key) -> Described* { return new T(key); };
    }
    if constexpr (requires { T::Uid; }) info.Uid = T::Uid;
    if constexpr (requires { T::template FrameCallbacks<T>; }) info.FrameCallbacks = T::template FrameCallbacks<T>;
    RegisterClass(info);
  }
};

/// Lets the engine copy and call objects of a class without making it known by name.
template <class T>
void MakerLine() {
  static const bool once = [] {
    ClassInfo& info = FindClass(typeid(T));
    if constexpr (std::is_default_constructible_v<T>) info.Make = []() -> Described* { return new T; };
    if constexpr (requires { T::template FrameCallbacks<T>; }) info.FrameCallbacks = T::template FrameCallbacks<T>;
    return true;
  }();
  static_cast<void>(once);
}

/// Belongs into the .cpp of each class that is created by name, wire id or template, or as a value of a type.
#define REGISTER(Class) static const ::platform::ClassLine<Class> Class##Line

}  // namespace platform
