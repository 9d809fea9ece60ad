#pragma once

// Entity templates: the components that new entities start with, and the path of their configuration.

#include "framework/component.h"

namespace game {

enum class ConfigPathMode { Replace, Append };  // the template's own path replaces the given path, or is appended
using enum ConfigPathMode;

/// Base of template classes: `struct TankTemplate : VehicleTemplate { TemplateId Id{0x2A17, "tank", Append};
/// Declares<HornComponent> Horn{"horn"}; };`
struct IEntityTemplate {};

/// Base of template parts. A part adds its declarations to the template that it also derives from.
struct TemplatePartMarker {};

/// First field of every template class. A template also has the declarations of its base classes.
struct TemplateId {
  TemplateId(std::int64_t id, std::string_view configPath = {}, ConfigPathMode mode = Replace);
};

enum class DeclareOptions { None = 0, Optional = 1, AutoAdd = 2, OptionalAutoAdd = 3 };

/// Base of declarations. Its constructor reports the declaration while the framework reads a template class.
struct TemplateField {
  TemplateField(const ClassInfo& type, IComponent* (*make)(), std::optional<std::string_view> configKey,
                DeclareOptions options);
};

/// Declares a component of the template's entities. With a key, the component is read from the entity's configuration
/// below this key. Optional: the key may be missing. AutoAdd: every entity of the template gets the component.
template <class T>
struct Declares : TemplateField {
  explicit Declares(DeclareOptions options = {}) : TemplateField(ClassOf<T>(), Maker(), {}, options) {}
  explicit Declares(std::string_view configKey, DeclareOptions options = {})
      : TemplateField(ClassOf<T>(), Maker(), configKey, options) {}

 private:
  static constexpr IComponent* (*Maker())() {
    if constexpr (std::is_default_constructible_v<T>) return [] { return static_cast<IComponent*>(new T); };
    return nullptr;  // null for groups, which are created with the entity's id as the key
  }
};

}  // namespace game
