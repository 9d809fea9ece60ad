#pragma once

#include "framework/component.h"
#include "framework/injected.h"
#include "platform/ui/gui.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

class IEngineInternal;
class IEntity;
class InfoLineView;
enum class ScreenCode;
enum class ScreenState;  // include ui/menu/screen_state.h to name a state

struct IScreenStateListener {
  virtual void OnScreenStateChanged(int code) = 0;  // `code` is a ScreenState

 protected:
  ~IScreenStateListener() = default;
};

/// Describes a screen to which the player can return.
struct ScreenHistoryEntry {
  std::string Key;  // name of a ScreenState, or of a named screen
  std::function<void()> OnOpen;
  std::function<void()> OnReturn = {};  // called before OnOpen when the player returns to the screen
  std::function<void()> OnLeave = {};
  std::function<void()> OnBack = {};  // called after OnLeave when the player leaves with the back action
};

/// Opens the screens of the menu and remembers their history. It is on the menu's root, together with the animator that
/// shows the screen for a state.
class ScreenStateManager : public Behaviour, public IComponent, public GuiListener {
 public:
  static constexpr std::string_view StateParameter = "State", OverlayFlag = "Overlay", SecondaryFlag = "Secondary";

  Ref<GameObject> BackButton;
  Ref<Text> MessageText;
  Ref<GameObject> CounterNotice;  // needs a TooltipSource
  Ref<InfoLineView> CounterBadge;
  LocalizedKey CounterBadgeKey;
  LocalizedKey PluralKeyMany, PluralKeyOne, PluralKeyFew;
  FIELDS(Behaviour, BackButton, MessageText, CounterNotice, CounterBadge, CounterBadgeKey, PluralKeyMany, PluralKeyOne,
         PluralKeyFew)

  ScreenStateManager();
  static Ref<ScreenStateManager> Instance();  // null while the menu does not exist

  // State of the menu.
  ScreenState State() const;
  void SetState(ScreenState state);
  static void SendScreenEvent(int code);
  static void SendScreenEvent(ScreenCode code) { SendScreenEvent(static_cast<int>(code)); }
  void AddListener(const Ref<IScreenStateListener>& listener);
  void NotifyListeners(int code);
  void NotifyListeners(ScreenState state) { NotifyListeners(static_cast<int>(state)); }
  void SetSecondaryAnimatorFlag(bool value);
  static void RefreshActiveList();  // closes the open list

  // Overlays in front of the screen.
  int OverlayCountA = 0, OverlayCountB = 0;  // both count the open overlays
  void SetOverlayShown(bool shown);
  void ReleaseOverlay();  // call after an overlay was closed

  // Notice and badge with the number of requests that wait for the player.
  std::string PluralWord(int count) const;
  void ShowCounterNotice(int count);
  void HideCounterNotice();
  void ShowCounterBadge(int count, bool raised);
  void HideCounterBadge();

  // History of the screens.
  void Navigate(ScreenHistoryEntry entry, bool remember);
  void Back();    // closes the front window; without a window, returns to the previous screen unless locked
  void GoBack();  // like `Back`, but also leaves the screen while locked; for the back button
  void Reopen();
  void Lock() { isLocked = true; }  // disables the back key while the key answers a question
  void Unlock() { isLocked = false; }
  bool IsLocked() const { return isLocked; }
  void SetReturnAction(std::function<void()> action);  // sets OnReturn of the current screen
  bool HasHistory() const { return !history.empty(); }
  bool IsCurrentEntryInState() const;
  void RefreshBackButton();
  void ResetHistory();  // calls none of the entries' functions
  void ClearHistoryAndGoHome();
  void SendHomeEventIfNeeded();
  void SuppressNextHomeEvent() { SkipNextHomeEvent = true; }
  bool SkipNextHomeEvent = false;  // the vehicle overview then opens without a HomeScreenShownEvent

  // Functions that open screens.
  void GoToState(ScreenState state, bool remember);
  void ToggleState(ScreenState state, bool remember);  // goes home if the menu is already in this state
  void GoToStateMinus21();
  void GoToStateMinus20();
  void GoToState2();
  void EnterState6();
  void EnterState7();
  void ShowMessageState(std::string_view message);
  void GoHome();
  void OpenStateThreeEntry();
  void ToggleStateThreeEntry();
  void GoHomeOrOpenAlternate();
  void OpenAlternate();
  void ToggleStateMinus5Entry();
  void RegisterNamedScreen(std::string_view name, const Ref<Animator>& screen);
  void OpenNamedScreen(std::string_view name, bool remember);  // throws ArgumentError for an unknown name

  std::shared_ptr<IEntity> MenuEntity;  // entity of the menu, for the menu's systems

  static inline Injected<IEngineInternal> Engine;

  void Awake() override;
  void OnEnable() override { RestoreOnEnable(); }
  void OnGUI() override { ReportMouseActivity(); }
  static bool IsMouseEvent(const GuiEvent* event);

 private:
  void RestoreOnEnable();
  void ReportMouseActivity();
  std::string FillCounter(const LocalizedKey& key, int count) const;
  void OnHomeOpened();
  void OnAlternateOpened();
  void EnterStateMinus5();
  void SetAnimatorState(ScreenState state);
  template <class... Arguments>
  std::function<void()> Call(void (ScreenStateManager::*method)(Arguments...), Arguments... arguments) {
    return [self = Ref<ScreenStateManager>(this), method, arguments...] { (*self.*method)(arguments...); };
  }

  Ref<platform::Animator> animator;
  ScreenState cachedState;
  std::vector<Ref<IScreenStateListener>> listeners;
  using Entry = std::shared_ptr<ScreenHistoryEntry>;
  std::vector<Entry> history;
  Entry current;
  bool isCurrentRemembered = false, isLocked = false;
  OrderedMap<std::string, Ref<Animator>> namedScreens;
};

}  // namespace game
