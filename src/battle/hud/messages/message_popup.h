#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/text/localization.h"

namespace game {

/// Shows a title, a number that counts up to its value, and a line below it.
class HudMessagePopup : public Behaviour, public IComponent {
 public:
  Ref<platform::Animator> Animator;
  LocalizedKey TitleKey, DetailKey;  // the text of the detail has the placeholder {0}
  Ref<Text> TitleText, DetailText;
  Ref<AnimatedCounterText> Counter;
  bool KeepPrefab = false;  // if true, the extra object is not created
  Ref<GameObject> ExtraPrefab;
  FIELDS(Behaviour, Animator, TitleKey, DetailKey, TitleText, DetailText, Counter, KeepPrefab, ExtraPrefab)
  Ref<GameObject> ExtraInstance;

  void Show(int value, int code, std::string_view text);
  void Close();
  void StopPending();

  // Called by the animation: the extra object exists while the popup is visible.
  void SpawnExtra();
  void DestroyExtra();

  void OnDisable() override;

 private:
  Routine ShowAtEndOfFrame();
  Coroutine pendingShow;
};

struct HudPopupMessageEvent : EcsEvent {
  int Value = 0, Code = 0;
  std::string Text;
  FIELDS(EcsEvent, Value, Code, Text)
};

// Announcements from the server.

struct HudTextAnnouncementEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
/// To an entity with an AnnouncementCodeComponent, which selects the popup.
struct HudCodedAnnouncementEvent : EcsEvent, SharedMarker {
  int Value = 0;
  FIELDS(EcsEvent, Value)
};
struct AnnouncementCodeComponent : PlainComponent, SharedMarker {
  int Code = 0;
  FIELDS(PlainComponent, Code)
};

struct PopupOfCode {
  int Code = 0;
  Ref<GameObject> Popup;
  RECORD(Code, Popup)
};
/// On the battle display: the popup for each code.
struct PopupTableComponent : Behaviour, IComponent {
  static constexpr int LastTableCode = 40;  // codes up to this one are ignored if the table has no popup for them

  std::vector<PopupOfCode> Entries;
  FIELDS(Behaviour, Entries)
};
/// On the battle display: the popup for codes that are not in the table.
struct DefaultPopupComponent : Behaviour, IComponent {
  Ref<GameObject> Popup;
  FIELDS(Behaviour, Popup)
};
/// On the battle display: the popup for announcements with a text.
struct TextPopupComponent : Behaviour, IComponent {
  Ref<GameObject> Popup;
  FIELDS(Behaviour, Popup)
};
/// On the same object as a HudMessagePopup: whether the popup ignores all messages.
struct PopupSuppression : Behaviour, IComponent {
  bool Suppressed = false;
  FIELDS(Behaviour, Suppressed)
};
struct PopupExtraPrefab : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

/// Gives an object of the battle display a name, by which other systems can find the object.
struct HudTagSource : Behaviour, IComponent {
  std::optional<std::string> Tag;
  FIELDS(Behaviour, Tag)
  void ApplyTo(IEntity& entity) const;
};
struct HudTagComponent : PlainComponent {
  std::string Tag;
  FIELDS(PlainComponent, Tag)
};

}  // namespace game
