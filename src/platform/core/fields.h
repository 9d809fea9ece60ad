/*
 * Describes C++ types at run time, so that code which knows only a void pointer can copy, print,
 * parse or walk through a value. A class lists its fields with FIELDS or RECORD; a visitor then
 * receives for each field its name, its address and the FieldKind of its type. KindFor builds
 * these kinds at compile time, and kinds of containers refer to those of their elements, so nested
 * types need no extra code. Copying passes a CloneTable down to the elements, which lets
 * references inside a cloned tree move to the copies.
 */
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "platform/core/class_info.h"
#include "platform/core/errors.h"

namespace platform {

struct ObjectSlot;

/// Used while a tree is cloned: each original object and its copy.
struct CloneTable {
  std::unordered_map<const ObjectSlot*, ObjectSlot*> Copies;
  // The fallback keeps references that point out of the cloned tree on their original target.
  ObjectSlot* Aim(ObjectSlot* slot) const {  // returns the copy, or `slot` if there is no copy
    auto found = Copies.find(slot);
    return found == Copies.end() ? slot : found->second;
  }
};

using Use = std::function<void(void* key, void* element)>;

/// Functions for fields of one C++ type. Created once per type by KindFor<T>::Make().
struct FieldKind {
  const std::type_info& Type;  // key of codecs and converters
  // The functions cast their void pointers without a check, so a caller must pass the address of
  // exactly the type that the kind was made for. The kinds built here all set Copy; a null in
  // another function means that the type lacks this ability, so test it before the call.
  void (*Copy)(void* to, const void* from, const CloneTable&) = nullptr;
  std::string (*WriteText)(const void* value) = nullptr;  // null if the type has no text form
  // Returns false and keeps the value if the text is invalid.
  bool (*ReadText)(void* value, std::string_view text) = nullptr;
  // These point to other KindOf objects and form a chain: for a map from strings to vectors of
  // int, Key is the kind of std::string, Element that of the vector, and the vector's Element that
  // of int.
  const FieldKind *Element = nullptr, *Key = nullptr;   // of optional values, lists, sets, maps
  // The callback gets a null key unless the value is a map.
  void (*Each)(void* value, const Use&) = nullptr;      // every element in order
  void (*Add)(void* value, const Use& fill) = nullptr;  // appends an element that `fill` has filled
  void (*Clear)(void* value) = nullptr;
  void (*Fields)(void* value, FieldVisitor&) = nullptr;  // of records
  const ClassInfo& (*Base)() = nullptr;                  // of std::shared_ptr<Base>
  Described* (*Object)(const void* value) = nullptr;
  void (*SetObject)(void* value, std::shared_ptr<Described>) = nullptr;
  ObjectSlot* (*Target)(const void* value) = nullptr;  // of a Ref
  bool IsOptional = false;                             // has one Element or nothing; not a list
  bool IsNumber = false;                               // numbers, truth values, enumerations
};

// Has no general definition, so a field of a type without a specialisation does not compile.
template <class T>
struct KindFor;
// An inline variable is one object in the whole program, so its address can be stored in Element,
// Key and FieldEntry.
template <class T>
inline constexpr FieldKind KindOf = KindFor<T>::Make();

std::string_view NextName(std::string_view& names);  // cuts off and returns the first name of "A, B, C"

class FieldVisitor {
 public:
  virtual ~FieldVisitor() = default;
  virtual void Field(std::string_view name, const FieldKind& kind, void* value) = 0;

  // The fold runs from left to right and each NextName shortens `names`, which keeps names and
  // fields in step. For "speed, size" the first field gets "speed" and leaves "size" for the
  // second. A listed expression with a comma of its own would shift the names behind it.
  template <class... T>
  void Each(std::string_view names, T&... fields) {
    (Field(NextName(names), KindOf<T>, &fields), ...);
  }
};

/// Lists the configured fields of a class. Cloning copies them; configuration, messages, JSON and debug text know them.
#define FIELDS(Base, ...)                                        \
 public:                                                         \
  void VisitFields(::platform::FieldVisitor& visitor) override { \
    Base::VisitFields(visitor);                                  \
    __VA_OPT__(visitor.Each(#__VA_ARGS__, __VA_ARGS__);)         \
  }

/// Lists the fields of a plain value without a virtual base.
#define RECORD(...) \
 public:            \
  void VisitFields(::platform::FieldVisitor& visitor) { __VA_OPT__(visitor.Each(#__VA_ARGS__, __VA_ARGS__);) }

// Points into the visited object and into the text of its names, so an entry must not outlive
// either of them.
struct FieldEntry {
  std::string_view Name;
  const FieldKind* Kind;
  void* Value;
};
// Lists the fields in the order in which they are visited; with FIELDS those of the base class
// come first.
template <class Record>
std::vector<FieldEntry> FieldsOf(Record& record) {
  struct Collector : FieldVisitor {
    std::vector<FieldEntry> Entries;
    void Field(std::string_view name, const FieldKind& kind, void* value) override {
      Entries.push_back({name, &kind, value});
    }
  } collector;
  record.VisitFields(collector);
  // Entries is a member and not a local variable, so without the move it would be copied.
  return std::move(collector.Entries);
}
// Without a table, references in the copy keep their targets, because Aim finds no copies.
void CopyFields(Described& to, Described& from, const CloneTable& clones = {});  // both have the same class

// Names of enumerations

class EnumTable {
 public:
  // The values are converted to 64 bits, so one table class serves enumerations of different
  // underlying types.
  template <class... E>
  EnumTable(std::string_view names, E... values) : EnumTable(names, {static_cast<std::int64_t>(values)...}) {}
  std::string_view NameOf(std::int64_t value) const;  // empty if the value has no name
  std::optional<std::int64_t> ValueOf(std::string_view name) const;
  std::span<const std::int64_t> Values() const { return values; }

 private:
  // The two lists must have the same length and order, because a position found in one is used as
  // an index into the other.
  EnumTable(std::string_view names, std::initializer_list<std::int64_t> values);
  // These are views into the text given to the constructor, which must therefore outlive the
  // table. NAMES passes a string literal, which lives as long as the program.
  std::vector<std::string_view> names;
  std::vector<std::int64_t> values;
};

/// Gives the values of an enumeration their texts. Belongs behind the enumeration, at namespace level.
#define NAMES(Enum, ...)                                                 \
  inline const ::platform::EnumTable& NamesOf(Enum) {                    \
    using enum Enum;                                                     \
    static const ::platform::EnumTable table(#__VA_ARGS__, __VA_ARGS__); \
    return table;                                                        \
  }

// NamesOf is found through the namespace of the enumeration, which is why NAMES has to stand in
// that namespace.
template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) { NamesOf(e); };

template <NamedEnum E>
std::string_view NameOf(E value) {
  return NamesOf(value).NameOf(static_cast<std::int64_t>(value));
}
template <NamedEnum E>
std::optional<E> ParseName(std::string_view name) {
  // E{} only selects the overload of NamesOf; its value does not matter.
  auto value = NamesOf(E{}).ValueOf(name);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}
template <NamedEnum E>
const std::vector<E>& AllOf() {  // in the order of their declaration
  // Filled on the first call and shared by later ones, so the returned reference stays valid.
  static const std::vector<E> all = [] {
    std::vector<E> list;
    for (auto value : NamesOf(E{}).Values()) list.push_back(static_cast<E>(value));
    return list;
  }();
  return all;
}

// Kinds of fields

namespace fields {
// Text forms of the basic types, without a locale.
std::string Write(bool);
std::string Write(std::int64_t);
std::string Write(std::uint64_t);
std::string Write(float);
std::string Write(double);
bool Read(std::string_view, bool&);
bool Read(std::string_view, std::int64_t&);
bool Read(std::string_view, std::uint64_t&);
bool Read(std::string_view, float&);
bool Read(std::string_view, double&);

// Widens integers to 64 bits and keeps their signedness, while bool and floating-point types stay
// as they are. This way a few overloads of Write and Read serve the smaller integer types too.
template <class T>
using Wide = std::conditional_t<std::is_same_v<T, bool> || std::is_floating_point_v<T>, T,
                                std::conditional_t<std::is_signed_v<T>, std::int64_t, std::uint64_t>>;
template <class T>
void CopyPlain(void* to, const void* from, const CloneTable&) {
  *static_cast<T*>(to) = *static_cast<const T*>(from);
}
}  // namespace fields

/// Base for kinds that can only be copied: `template <> struct KindFor<X> : PlainKind<X> {};`
template <class T>
struct PlainKind {
  // Ignores the clone table, so references inside such a value keep their targets when it is
  // cloned.
  static constexpr FieldKind Make() { return {.Type = typeid(T), .Copy = &fields::CopyPlain<T>}; }
};

/// Base for records that are copied as a whole, such as vectors.
template <class T>
struct ValueKind {
  // Adds access to the fields but keeps the plain assignment as Copy. A record that holds
  // references to cloned objects needs the field-by-field copy of the general record kind instead.
  static constexpr FieldKind Make() {
    FieldKind kind = PlainKind<T>::Make();
    kind.Fields = [](void* value, FieldVisitor& visitor) { static_cast<T*>(value)->VisitFields(visitor); };
    return kind;
  }
};

/// Base for classes that are stored as text: written by ToText(), read by `Parse`, which may throw.
template <class T, auto Parse>
struct TextKind {
  static constexpr FieldKind Make() {
    FieldKind kind = PlainKind<T>::Make();
    kind.WriteText = [](const void* value) { return std::string(static_cast<const T*>(value)->ToText()); };
    kind.ReadText = [](void* value, std::string_view text) {
      // Parse has to succeed before the assignment, so a failure leaves the old value in place.
      // Exceptions that do not derive from Error pass through to the caller.
      try {
        *static_cast<T*>(value) = Parse(text);
        return true;
      } catch (const Error&) {
        return false;
      }
    };
    return kind;
  }
};

template <class T>
  requires std::is_arithmetic_v<T>
struct KindFor<T> {
  using Wide = fields::Wide<T>;
  static constexpr FieldKind Make() {
    FieldKind kind = PlainKind<T>::Make();
    kind.IsNumber = true;
    kind.WriteText = [](const void* value) { return fields::Write(static_cast<Wide>(*static_cast<const T*>(value))); };
    kind.ReadText = [](void* value, std::string_view text) {
      Wide wide;
      // Converting to T and back reveals integers that do not fit: "300" for an 8-bit signed field
      // becomes 44, which differs from 300, so the text is refused. Floating-point values skip
      // this test.
      if (!fields::Read(text, wide) || (std::is_integral_v<T> && static_cast<Wide>(static_cast<T>(wide)) != wide))
        return false;
      *static_cast<T*>(value) = static_cast<T>(wide);
      return true;
    };
    return kind;
  }
};

template <class T>
  requires std::is_enum_v<T>
struct KindFor<T> {
  static constexpr FieldKind Make() {
    FieldKind kind = PlainKind<T>::Make();
    kind.IsNumber = true;
    kind.WriteText = [](const void* value) {
      T e = *static_cast<const T*>(value);
      if constexpr (NamedEnum<T>) {
        // A value without a name falls through to its number, which ReadText accepts as well.
        if (auto name = NameOf(e); !name.empty()) return std::string(name);
      }
      return fields::Write(static_cast<std::int64_t>(e));
    };
    kind.ReadText = [](void* value, std::string_view text) {
      if constexpr (NamedEnum<T>) {
        // Names are tried before numbers.
        if (auto named = ParseName<T>(text)) return *static_cast<T*>(value) = *named, true;
      }
      std::underlying_type_t<T> number;
      // Reading through the underlying type brings its range check along: "256" is refused for an
      // enumeration based on an 8-bit unsigned type, and the old value stays.
      if (!KindFor<std::underlying_type_t<T>>::Make().ReadText(&number, text)) return false;
      *static_cast<T*>(value) = static_cast<T>(number);
      return true;
    };
    return kind;
  }
};

template <>
struct KindFor<std::string> {
  static constexpr FieldKind Make() {
    FieldKind kind = PlainKind<std::string>::Make();
    kind.WriteText = [](const void* value) { return *static_cast<const std::string*>(value); };
    // Any text is accepted, also an empty one.
    kind.ReadText = [](void* value, std::string_view text) { return *static_cast<std::string*>(value) = text, true; };
    return kind;
  }
};

template <>
struct KindFor<const ClassInfo*> {  // a class, stored by its name
  static constexpr FieldKind Make() {
    using Value = const ClassInfo*;
    FieldKind kind = PlainKind<Value>::Make();
    kind.WriteText = [](const void* value) {
      Value info = *static_cast<const Value*>(value);
      // A null class is written as an empty text.
      return info ? std::string(info->Name) : std::string();
    };
    kind.ReadText = [](void* value, std::string_view text) {
      auto* info = ClassInfo::Find(text);
      // An unknown name leaves the previous class in place.
      if (info) *static_cast<Value*>(value) = info;
      return info != nullptr;
    };
    return kind;
  }
};

// Applies to any type with VisitFields. A full specialisation, such as one derived from ValueKind,
// takes precedence over it.
template <class T>
  requires requires(T& record, FieldVisitor& visitor) { record.VisitFields(visitor); }
struct KindFor<T> {
  static constexpr FieldKind Make() {
    FieldKind kind{.Type = typeid(T)};
    kind.Copy = [](void* to, const void* from, const CloneTable& clones) {
      auto target = FieldsOf(*static_cast<T*>(to));
      // VisitFields is not const, so the source has to lose its const here; it is only read.
      auto source = FieldsOf(*static_cast<T*>(const_cast<void*>(from)));
      // Going through the kind of each field hands the clone table on to nested references, which
      // a plain assignment would not do.
      for (std::size_t i = 0; i < target.size(); ++i) target[i].Kind->Copy(target[i].Value, source[i].Value, clones);
    };
    kind.Fields = [](void* value, FieldVisitor& visitor) { static_cast<T*>(value)->VisitFields(visitor); };
    return kind;
  }
};

template <class T>
struct KindFor<std::optional<T>> {
  using List = std::optional<T>;
  static constexpr FieldKind Make() {
    FieldKind kind{.Type = typeid(List), .Element = &KindOf<T>, .IsOptional = true};
    kind.Copy = [](void* to, const void* from, const CloneTable& clones) {
      auto& source = *static_cast<const List*>(from);
      auto& target = *static_cast<List*>(to);
      // emplace() discards the old value and starts from a default one before the copy. An empty
      // source empties the target.
      source ? KindOf<T>.Copy(&target.emplace(), &*source, clones) : target.reset();
    };
    kind.Each = [](void* value, const Use& use) {
      if (auto& list = *static_cast<List*>(value)) use(nullptr, &*list);
    };
    kind.Add = [](void* value, const Use& fill) {
      // The element is filled before it is stored, so an exception from `fill` leaves the optional
      // as it was. A value that is already there is replaced.
      T element{};
      fill(nullptr, &element);
      *static_cast<List*>(value) = std::move(element);
    };
    kind.Clear = [](void* value) { static_cast<List*>(value)->reset(); };
    return kind;
  }
};

/// For lists and sets: anything that has an iterator and can be cleared and appended to.
template <class List, class T, auto Append>
struct ListKind {
  static constexpr FieldKind Make() {
    FieldKind kind{.Type = typeid(List), .Element = &KindOf<T>};
    kind.Copy = [](void* to, const void* from, const CloneTable& clones) {
      // The new list is built on the side and moved in at the end, so an exception during the copy
      // leaves the target unchanged. T needs a default constructor for this.
      List copy;
      for (auto& element : *static_cast<const List*>(from)) {
        T made{};
        KindOf<T>.Copy(&made, &element, clones);
        Append(copy, std::move(made));
      }
      *static_cast<List*>(to) = std::move(copy);
    };
    kind.Each = [](void* value, const Use& use) {
      // A set hands out its elements as const, hence the cast. The callback must not change an
      // element of a set in a way that affects its order, or later lookups fail.
      for (auto& element : *static_cast<List*>(value)) use(nullptr, const_cast<T*>(&element));
    };
    kind.Add = [](void* value, const Use& fill) {
      T element{};
      // Filling comes first because a set must know the final value to place it, and a failed fill
      // then adds nothing.
      fill(nullptr, &element);
      Append(*static_cast<List*>(value), std::move(element));
    };
    kind.Clear = [](void* value) { static_cast<List*>(value)->clear(); };
    return kind;
  }
};
namespace fields {
struct PushBack {
  void operator()(auto& list, auto&& element) const { list.push_back(std::move(element)); }
};
// If the set already has an equal element, that one stays and the new one is dropped.
struct Insert {
  void operator()(auto& set, auto&& element) const { set.insert(std::move(element)); }
};
// Unlike Insert, a repeated key replaces the element stored earlier.
struct Put {
  void operator()(auto& map, auto&& key, auto&& element) const {
    map.insert_or_assign(std::move(key), std::move(element));
  }
};
}  // namespace fields
template <class T>
struct KindFor<std::vector<T>> : ListKind<std::vector<T>, T, fields::PushBack{}> {};
template <class T>
struct KindFor<std::set<T>> : ListKind<std::set<T>, T, fields::Insert{}> {};

// Without Clear and Add, a reader can only change the existing elements through Each.
template <class T, std::size_t N>
struct KindFor<std::array<T, N>> {  // the length is fixed, so it has no Add
  using List = std::array<T, N>;
  static constexpr FieldKind Make() {
    FieldKind kind{.Type = typeid(List), .Element = &KindOf<T>};
    kind.Copy = [](void* to, const void* from, const CloneTable& clones) {
      // Copies in place, so an exception in the middle leaves the elements before it already
      // overwritten.
      for (std::size_t i = 0; i < N; ++i) {
        KindOf<T>.Copy(&(*static_cast<List*>(to))[i], &(*static_cast<const List*>(from))[i], clones);
      }
    };
    kind.Each = [](void* value, const Use& use) {
      for (auto& e : *static_cast<List*>(value)) use(nullptr, &e);
    };
    return kind;
  }
};

template <class Map, class K, class T, auto Put>
struct MapKind {
  static constexpr FieldKind Make() {
    FieldKind kind{.Type = typeid(Map), .Element = &KindOf<T>, .Key = &KindOf<K>};
    kind.Copy = [](void* to, const void* from, const CloneTable& clones) {
      Map copy;
      for (auto& [key, element] : *static_cast<const Map*>(from)) {
        K madeKey{};
        T made{};
        // Keys go through their own kind as well, so a key that holds a reference is also directed
        // to the copy.
        KindOf<K>.Copy(&madeKey, &key, clones);
        KindOf<T>.Copy(&made, &element, clones);
        Put(copy, std::move(madeKey), std::move(made));
      }
      *static_cast<Map*>(to) = std::move(copy);
    };
    kind.Each = [](void* value, const Use& use) {
      // The key loses its const only to fit the callback's signature; changing it would break the
      // order of the map.
      for (auto& [key, element] : *static_cast<Map*>(value)) use(const_cast<K*>(&key), &element);
    };
    kind.Add = [](void* value, const Use& fill) {
      K key{};
      T element{};
      // The callback sets key and element together, because a key cannot be changed once it is in
      // the map.
      fill(&key, &element);
      Put(*static_cast<Map*>(value), std::move(key), std::move(element));
    };
    kind.Clear = [](void* value) { static_cast<Map*>(value)->clear(); };
    return kind;
  }
};
template <class K, class T>
struct KindFor<std::map<K, T>> : MapKind<std::map<K, T>, K, T, fields::Put{}> {};

template <class T>
struct KindFor<std::shared_ptr<T>> {  // a copy shares the same object
  using Pointer = std::shared_ptr<T>;
  static constexpr FieldKind Make() {
    FieldKind kind = PlainKind<Pointer>::Make();
    // For a T that is not derived from Described, Base, Object and SetObject stay null and the
    // pointer can only be copied.
    if constexpr (requires(T* t) { static_cast<Described*>(t); }) {
      // Stores the function and not its result, so the class is looked up when Base is called and
      // the kind can remain a compile-time constant.
      kind.Base = &ClassOf<T>;
      kind.Object = [](const void* value) -> Described* { return static_cast<const Pointer*>(value)->get(); };
      // If the object is not a T, the cast gives null and the field ends up empty.
      kind.SetObject = [](void* value, std::shared_ptr<Described> object) {
        *static_cast<Pointer*>(value) = std::dynamic_pointer_cast<T>(object);
      };
    }
    return kind;
  }
};

}  // namespace platform
