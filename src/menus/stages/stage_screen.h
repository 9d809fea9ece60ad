#pragma once

#include "menus/stages/icon_scatter_panel.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class AudioSource;
class Selectable;
class Text;
}  // namespace platform

namespace game {

class EntryStatusStrip;
class StageModePanel;
class StatBarView;

// Sent by buttons to the panel that contains them.
struct StageScreenOpenEvent : EcsEvent {};
struct StageScreenCloseEvent : EcsEvent {};
struct StageScreenChooseEntryEvent : EcsEvent {};
struct StageScreenClaimRewardEvent : EcsEvent {};
struct StageScreenNextStageEvent : EcsEvent {};
struct StageScreenNextLayoutEvent : EcsEvent {};

/// Shows the map of a progression, and buttons for what the player can do next.
class StageScreen : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ChooseTrigger = "Choose";

  Ref<IconScatterPanel> Map;
  Ref<StageModePanel> ModePanel;
  Ref<StatBarView> StageBar;
  Ref<Selectable> ChooseButton, ContainerButton, ClaimButton, NextStageButton, NextLayoutButton;
  Ref<EntryStatusStrip> StatusStrip;
  LocalizedKey StatusKeyNone{"items.stage.none"}, StatusKeySome{"items.stage.some"}, StatusKeyAll{"items.stage.all"};
  LocalizedKey NextLayoutKey{"items.stage.next_map_after"};
  Ref<Text> StatusText, NextLayoutNote;  // the note says how many battles the next map still needs
  FIELDS(Behaviour, Map, ModePanel, StageBar, ChooseButton, ContainerButton, ClaimButton, NextStageButton,
         NextLayoutButton, StatusStrip, StatusKeyNone, StatusKeySome, StatusKeyAll, NextLayoutKey, StatusText,
         NextLayoutNote)
  std::optional<IdAmount> ReadyReward;  // the progress item that is complete, so that the player can claim its reward
  bool RefreshPending = false;

  static inline Injected<ItemModelProvider> Registry;

  void Show();
  void Close();
  void Show(IEntity& progression, std::shared_ptr<StageLayouts> layouts);
  // Shows the progression in the next frame.
  void SetPending(IEntity& progression, std::shared_ptr<StageLayouts> layouts);
  void Refresh();
  void UpdateButtons(const Ref<ScatterIcon>& selected);
  void DisableButtons();  // until the server has answered

  bool AllCollected() const;
  bool StageCollected() const;
  std::optional<IdAmount> FindReadyReward() const;

  void Awake() override;
  void Update() override;
  void LateUpdate() override;

 private:
  const StageLayout& Layout() const { return layouts->For(*node); }
  int Stage() const;
  std::span<const ListEntryState> ReachedEntries() const;  // entries of this stage and the previous stages
  bool IsOver() const;
  void UpdateStage();
  void EnableButtons();
  std::int64_t BattlesToNextLayout() const;
  void ShowStageResult();
  void UpdateStatusText();

  std::shared_ptr<IEntity> node;
  std::shared_ptr<StageLayouts> layouts;
  int shownFrame = -1;  // frame of the last Show; the key press that closed the intro must not close this screen, too
};

/// Explains the map before the player first sees it.
class StageIntroPopup : public PopupBase {
 public:
  Ref<StageScreen> NextScreen;
  FIELDS(PopupBase, NextScreen)
  void Show();
  void Close() override;
  void LateUpdate() override;
};

/// On the parent of the map and the intro. The sounds are on another object, so that they continue when the map closes.
class StageScreenRoot : public Behaviour, public IComponent {
 public:
  Ref<GameObject> SoundPrefab;
  FIELDS(Behaviour, SoundPrefab)
};
class StageSounds : public Behaviour {
 public:
  Ref<AudioSource> Choose, Claim, Action;
  FIELDS(Behaviour, Choose, Claim, Action)
};
Ref<StageScreenRoot> BuildStageScreen(GameObject& object);

}  // namespace game
