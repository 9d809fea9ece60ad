#pragma once

// Entity templates: what components an entity of a kind has, and where its configuration lives.

#include "framework/component.h"

namespace game {

enum class ConfigPathMode { Replace, Append };  // the given path is replaced by the template's own, or gets it appended
using enum ConfigPathMode;

/// Root of template classes:
/// `struct TankTemplate : VehicleTemplate { TemplateId Id{0x2A17, "tank", Append}; Declares<HornComponent>
/// Horn{"horn"}; };`
struct IEntityTemplate {};

/// Base of a class that adds its declarations to the template that it derives from as well.
struct TemplatePartMarker {};

/// Stands in every template class, first; a template has the declarations of all its bases.
struct TemplateId {
  TemplateId(std::int64_t id, std::string_view configPath = {}, ConfigPathMode mode = Replace);
};

enum class DeclareOptions { None = 0, Optional = 1, AutoAdd = 2, OptionalAutoAdd = 3 };

/// Reports itself while the framework describes the template class.
struct TemplateField {
  TemplateField(const ClassInfo& type, IComponent* (*make)(), std::optional<std::string_view> configKey,
                DeclareOptions options);
};

/// An entity of this template can have the component: made from the configuration below the key, if one is given.
/// Optional: made without configuration when the key is absent. AutoAdd: every entity of the template gets it.
template <class T>
struct Declares : TemplateField {
  explicit Declares(DeclareOptions options = {}) : TemplateField(ClassOf<T>(), Maker(), {}, options) {}
  explicit Declares(std::string_view configKey, DeclareOptions options = {})
      : TemplateField(ClassOf<T>(), Maker(), configKey, options) {}

 private:
  static constexpr IComponent* (*Maker())() {
    if constexpr (std::is_default_constructible_v<T>) return [] { return static_cast<IComponent*>(new T); };
    return nullptr;  // a group: keyed by the entity
  }
};

}  // namespace game
