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

/// Sorts other players' slots first, then the player's own slots, then free slots. Slots of one kind are sorted by id.
struct EntityListComparer {
  static int Compare(const IEntity& a, const IEntity& b);
};

/// Shows one vehicle slot as an entry of the pager.
class PagerSlotView : public Behaviour {
 public:
  Ref<GameObject> LockObject, WaitingSign;
  Ref<Text> Caption;
  Ref<Graphic> Tint;
  std::vector<Color> Colors{Color::Gray, Color::White};  // for empty and for owned slots
  FIELDS(Behaviour, LockObject, WaitingSign, Caption, Tint, Colors)
  int LevelRequired = 0;  // 0 if the slot needs no level
  std::shared_ptr<IEntity> ItemEntity;
  bool IsEmpty = false, IsOwned = false, IsMine = false;

  void SetEmpty(bool isEmpty);
  void Update() override;

 private:
  float awaited = 0;  // seconds since the server was asked to mount the slot's vehicle
};

/// Reads and writes the `Text` on a component's object.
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

/// On the pager's object. While the player drags a module, highlights the visible slot if it belongs to the player.
class SlotDragHighlights : public Behaviour {
 public:
  Ref<ToggleGroupSet> Highlights;
  FIELDS(Behaviour, Highlights)
  void ShowDragHighlights();
  void HideDragHighlights();
  void OnEnable() override;
  void OnDisable() override;
};

struct RenameRequestedEvent : EcsEvent {};  // to the rename field, which contains the new name
struct ItemScreenBuySelectedEvent : EcsEvent {};
struct ItemScreenForwardEvent : EcsEvent {};  // to the clicked entry of the pager
struct SlotChosenEvent : EcsEvent {};         // to the user, when another slot is selected

/// Lets the player change the name of the selected slot after a double click on it, or with its button.
class ItemRenameField : public Behaviour, public IComponent, public IPointerClickHandler {
 public:
  Ref<EntityBehaviour> EntitySource;
  Ref<InputField> Input;  // covers the name while the player edits it
  Ref<Button> EditButton;
  Ref<CanvasGroup> Names;  // the slots' names, which `Input` covers
  Ref<GameObject> Hint;    // says which names are allowed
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
  void OnEnable() override { ShowInput(false); }  // the screen may have been closed while the player was editing
  void OnPointerClick(PointerEventData* data) override;

 private:
  void AllowEditing(bool isAllowed);
  void ShowInput(bool isShown);
  Routine DisableInputAtEndOfFrame();
};

/// Builds the pager of the player's vehicles, and its rename field. Both are components of the object's entity.
Ref<ItemPager> BuildItemSlotScreen(GameObject& object);

}  // namespace game
