#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class Button;
class CanvasGroup;
class Graphic;
class InputField;
class Text;
}  // namespace platform

namespace game {

class EntityBehaviour;
class ItemPager;
class ToggleGroupSet;

/// Owned items first, of them those of other players; then by id.
struct EntityListComparer {
  static int Compare(const IEntity& a, const IEntity& b);
};

/// One slot for a vehicle, as an entry of the pager.
class PagerSlotView : public Behaviour {
 public:
  Ref<GameObject> LockObject;
  Ref<Text> Caption;
  Ref<Graphic> Tint;
  std::vector<Color> Colors{Color::Gray, Color::White};  // empty, owned
  FIELDS(Behaviour, LockObject, Caption, Tint, Colors)
  int LevelRequired = 0;  // 0: none
  std::shared_ptr<IEntity> ItemEntity;
  bool IsEmpty = false, IsOwned = false, IsMine = false;

  void SetEmpty(bool isEmpty);
};

/// The text on a component's object.
struct LabelUtil {
  static Ref<platform::Text> TextOf(const Component& component);
  static std::string GetText(const Component& component);
  static void SetText(const Component& component, std::string_view text);
};

/// Shows the name of the selected slot.
class SlotNameLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Beside the pager: says during a drag that the shown slot takes things, if it is the player's own.
class SlotDragHighlights : public Behaviour {
 public:
  Ref<ToggleGroupSet> Highlights;
  FIELDS(Behaviour, Highlights)
  void ShowDragHighlights();
  void HideDragHighlights();
  void OnEnable() override;
  void OnDisable() override;
};

struct RenameRequestedEvent : EcsEvent {};  // to the entity of the field, which has the new name
struct ItemScreenBuySelectedEvent : EcsEvent {};
struct ItemScreenForwardEvent : EcsEvent {};  // to the entity of an entry that was clicked
struct SlotChosenEvent : EcsEvent {};         // to the user: another slot is selected

/// Lets the player change the name of the selected slot after a double click on it, or with its button.
class ItemRenameField : public Behaviour, public IComponent, public IPointerClickHandler {
 public:
  Ref<EntityBehaviour> EntitySource;
  Ref<InputField> Input;  // covers the name meanwhile
  Ref<Button> EditButton;
  Ref<CanvasGroup> Names;  // below it
  Ref<GameObject> Hint;    // what a name may be
  FIELDS(Behaviour, EntitySource, Input, EditButton, Names, Hint)
  std::string NameAtEditStart;

  static bool IsAcceptable(std::string_view name);
  std::string Text() const;
  void SetText(std::string_view text);
  void BeginEdit();
  void EndEdit(const std::string& text);
  void EnableInput() { AllowEditing(true); }
  void DisableInput() { AllowEditing(false); }

  void Awake() override;
  void OnEnable() override { ShowInput(false); }  // the screen may have gone while it was open
  void OnPointerClick(PointerEventData* data) override;

 private:
  void AllowEditing(bool isAllowed);
  void ShowInput(bool isShown);
  Routine DisableInputAtEndOfFrame();
};

/// The pager of the player's vehicles with its rename field; both are components of its entity.
Ref<ItemPager> BuildItemSlotScreen(GameObject& object);

}  // namespace game
