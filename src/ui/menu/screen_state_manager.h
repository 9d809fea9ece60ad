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

/// Which screen the menu shows.
enum class ScreenState {
  RoomForm = -21,
  BattleModes = -20,
  Settings = -5,
  OtherPlayers = -4,
  Message = -3,
  Home = -1,
  VehicleOverview = 0,
  ItemCarousel = 1,
  ItemTabs = 2,
  Store = 3,
  RoomList = 4,
  Overlay = 5,  // is only told to listeners,
  BattleResult = 6,
  EnteringBattle = 7,
  Offer = 8,  // and so is this one
  NamedScreen = 99
};
NAMES(ScreenState, RoomForm, BattleModes, Settings, OtherPlayers, Message, Home, VehicleOverview, ItemCarousel,
      ItemTabs, Store, RoomList, Overlay, BattleResult, EnteringBattle, Offer, NamedScreen)

struct IScreenStateListener {
  virtual void OnScreenStateChanged(int code) = 0;  // the state

 protected:
  ~IScreenStateListener() = default;
};

/// A screen that the player can come back to.
struct ScreenHistoryEntry {
  std::string Key;  // the name of its state, if it has one of its own
  std::function<void()> OnOpen;
  std::function<void()> OnReturn = {};  // before OnOpen, when the player comes back to it
  std::function<void()> OnLeave = {};
  std::function<void()> OnBack = {};  // after OnLeave, when it is left by the back action
};

/// Moves the player between the screens of the menu. It stands on the menu's root, beside the animator that shows the
/// screen of the state.
class ScreenStateManager : public Behaviour, public IComponent, public GuiListener {
 public:
  static constexpr std::string_view StateParameter = "State", OverlayFlag = "Overlay", SecondaryFlag = "Secondary";
  // What templates of counted texts contain, as in "{count} {word} left".
  static constexpr std::string_view NumberPlaceholder = "{count}", WordPlaceholder = "{word}";

  Ref<GameObject> BackButton;
  Ref<Text> MessageText;
  Ref<GameObject> CounterNotice;  // has a TooltipSource
  Ref<InfoLineView> CounterBadge;
  LocalizedKey CounterBadgeKey;
  LocalizedKey PluralKeyMany, PluralKeyOne, PluralKeyFew;
  FIELDS(Behaviour, BackButton, MessageText, CounterNotice, CounterBadge, CounterBadgeKey, PluralKeyMany, PluralKeyOne,
         PluralKeyFew)

  static Ref<ScreenStateManager> Instance();  // none outside of the menu

  // State.
  ScreenState State() const;
  void SetState(ScreenState state);
  static void SendScreenEvent(int code);
  static void SendScreenEvent(ScreenCode code) { SendScreenEvent(static_cast<int>(code)); }
  void AddListener(const Ref<IScreenStateListener>& listener);
  void NotifyListeners(int code);
  void NotifyListeners(ScreenState state) { NotifyListeners(static_cast<int>(state)); }
  void SetSecondaryAnimatorFlag(bool value);
  static void RefreshActiveList();  // closes the open list

  // Overlays over the screen.
  int OverlayCountA = 0, OverlayCountB = 0;  // of open ones
  void SetOverlayShown(bool shown);
  void ReleaseOverlay();  // after one was closed

  // What waits for the player.
  std::string PluralWord(int count) const;
  void ShowCounterNotice(int count);
  void HideCounterNotice();
  void ShowCounterBadge(int count, bool raised);
  void HideCounterBadge();

  // History.
  void Navigate(ScreenHistoryEntry entry, bool remember);
  void Back();    // BackOverride, else to the screen before
  void GoBack();  // the same by a button, which works while the key is locked
  void Reopen();
  void Lock() { isLocked = true; }  // the back key does nothing: it answers a question
  void Unlock() { isLocked = false; }
  bool IsLocked() const { return isLocked; }
  void SetReturnAction(std::function<void()> action);  // of the current entry
  bool HasHistory() const { return !history.empty(); }
  bool IsCurrentEntryInState() const;
  void RefreshBackButton();
  void ResetHistory();  // no action of an entry runs
  void ClearHistoryAndGoHome();
  void SendHomeEventIfNeeded();
  void SuppressNextHomeEvent() { SkipNextHomeEvent = true; }
  bool SkipNextHomeEvent = false;  // for the vehicle overview

  // Screens.
  void GoToState(ScreenState state, bool remember);
  void ToggleState(ScreenState state, bool remember);  // a second time leads home
  void GoToStateMinus21() { GoToState(ScreenState::RoomForm, true); }
  void GoToStateMinus20() { GoToState(ScreenState::BattleModes, true); }
  void GoToState2() { GoToState(ScreenState::ItemTabs, false); }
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
  void OpenNamedScreen(std::string_view name, bool remember);  // ArgumentError for an unknown one

  std::shared_ptr<IEntity> MenuEntity;  // for the systems of the menu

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
  ScreenState cachedState = ScreenState::Home;
  std::vector<Ref<IScreenStateListener>> listeners;
  using Entry = std::shared_ptr<ScreenHistoryEntry>;
  std::vector<Entry> history;
  Entry current;
  bool isCurrentRemembered = false, isLocked = false;
  OrderedMap<std::string, Ref<Animator>> namedScreens;
};

}  // namespace game
