#pragma once

#include "framework/entity.h"
#include "services/config/localized_text_source.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

/// Four buttons that lead to the hulls, the weapons, the modules, and one fixed item.
class ShortcutPanel : public LocalizedTextSource {
 public:
  static constexpr EntityId FixedEntityId = -370755132;

  Ref<Button> FirstButton, SecondButton, ThirdButton, FourthButton;
  Ref<Text> FirstLabel, SecondLabel, ThirdLabel;
  FIELDS(LocalizedTextSource, FirstButton, SecondButton, ThirdButton, FourthButton, FirstLabel, SecondLabel, ThirdLabel)

  std::shared_ptr<IEntity> Target;  // the buttons send their events to this entity

  void Refresh() override;  // keeps the texts if there is no configuration for them
  void OnShowFixedEntity();
  const std::string& FirstText() const;
  const std::string& SecondText() const;
  const std::string& ThirdText() const;

  void Start() override;

 private:
  template <int Kind>
  void OpenKind();
};

struct LinkGroupComponent : PlainComponent {};   // on an item that the player owns
struct LinkRouteCComponent : PlainComponent {};  // on a weapon

/// Finds relations between the items of a link.
struct ItemRelations {
  using Entities = std::vector<IEntity*>;

  static bool IsOwnedBy(const IEntity& entity, const IEntity& other);  // whether `other` has a link to `entity`
  // Returns the entity that an item belongs to, or null.
  static std::shared_ptr<IEntity> RelatedOf(const IEntity& entity, const struct LinkKind& kind);
  static Entities NodesOwnedBy(Entities entities, const LinkKind& kind, const IEntity& owner);
  static IEntity& FirstEntityWithA(const Entities& entities);  // throws KeyNotFoundError
  static IEntity& FirstEntityWithB(const Entities& entities);
};

}  // namespace game
