/*
 * Registers the components for an entity's look and finds the name and icon to show for it. Both
 * lookups read two possible sources in a fixed order and give an empty string if neither exists.
 */
#include "model/items/entity_looks.h"

#include "framework/system.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"

namespace game {

REGISTER(IconKeyComponent);
REGISTER(IconSourceComponent);
REGISTER(TextComponent);
REGISTER(NumberComponent);
REGISTER(TextColoursComponent);
REGISTER(TmpOptionComponent);
REGISTER(SecondLookMarker);
REGISTER(MarkedIconMarker);
REGISTER(ActiveIconMarker);
REGISTER(AlternateIconMarker);

// Removes the old caption first, so the entity ends up with one caption holding the new text.
void CaptionTextComponent::Set(IEntity& entity, std::string text) {
  entity.RemoveComponentIfPresent<CaptionTextComponent>();
  entity.AddComponentOf<CaptionTextComponent>([&](auto& caption) { caption.Text = std::move(text); });
}

IEntity* EntityLooks::Find(EntityId id) {
  if (EntityLookup::HasEntity(id)) return &EntityLookup::GetEntityById(id);
  Log::LoggerOf<EntityLooks>().Format(LogLevel::Warn, "Cannot show the entity {0}: it does not exist", id);
  return nullptr;
}

std::string EntityLooks::NameOf(const IEntity& entity) {
  // An item text wins even if its Name is empty; NameTextComponent is then not tried.
  if (const auto* item = entity.TryGetComponentOf<ItemTextComponent>()) return item->Name;
  const auto* name = entity.TryGetComponentOf<NameTextComponent>();
  return name ? name->Text : "";
}

std::string EntityLooks::IconOf(const IEntity& entity) {
  const auto* icon = entity.TryGetComponentOf<IconKeyComponent>();
  // Unlike in NameOf, an empty key counts as missing, so the item's own icon is still used.
  if (icon && !icon->Key.empty()) return icon->Key;
  const auto* item = entity.TryGetComponentOf<ItemIconComponent>();
  return item ? item->Key : "";
}

}  // namespace game
