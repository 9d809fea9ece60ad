#pragma once

#include "framework/entity.h"
#include "services/config/localized_text_source.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

/// Four buttons: to the hulls, the weapons, the modules, and to one well-known item.
class ShortcutPanel : public LocalizedTextSource {
 public:
  static constexpr EntityId FixedEntityId = -370755132;

  Ref<Button> FirstButton, SecondButton, ThirdButton, FourthButton;
  Ref<Text> FirstLabel, SecondLabel, ThirdLabel;
  FIELDS(LocalizedTextSource, FirstButton, SecondButton, ThirdButton, FourthButton, FirstLabel, SecondLabel, ThirdLabel)

  std::shared_ptr<IEntity> Target;  // gets the events

  void Refresh() override;  // it can do without
  void OnShowFixedEntity();
  const std::string& FirstText() const;
  const std::string& SecondText() const;
  const std::string& ThirdText() const;

  void Start() override;

 private:
  template <int Kind>
  void OpenKind();
};

struct LinkGroupComponent : PlainComponent {};   // among the items of a link: one that the player has
struct LinkRouteCComponent : PlainComponent {};  // a weapon

/// How the items of a link belong together.
struct ItemRelations {
  using Entities = std::vector<IEntity*>;

  static bool IsOwnedBy(const IEntity& entity, const IEntity& other);  // the other is linked to the entity
  static std::shared_ptr<IEntity> RelatedOf(const IEntity& entity, const struct LinkKind& kind);  // may be none
  static Entities NodesOwnedBy(Entities entities, const LinkKind& kind, const IEntity& owner);
  static IEntity& FirstEntityWithA(const Entities& entities);  // KeyNotFoundError
  static IEntity& FirstEntityWithB(const Entities& entities);
};

}  // namespace game
