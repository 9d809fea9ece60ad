/*
 * Carries choices between the widgets of the graphics page and GameSettings. StoreChoice writes
 * some options at once; the others stay pending, as a difference between the index a dropdown
 * shows and the Selected index in GraphicsOptionState, until Apply takes them over. Handlers pass
 * control on by scheduling events: OptionChangedEvent leads to UpdateFooter and UpdateRow, and
 * MajorSettingChangedEvent to ShowLevels. Two smaller systems fill the resolution list and look
 * after the frame-rate limit, which Selections leaves out.
 */
#include "framework/system.h"
#include "menus/settings/graphics_option_state.h"
#include "menus/settings/graphics_page.h"
#include "menus/settings/resolution_confirm.h"
#include "menus/settings/settings_views.h"
#include "model/options/graphics_flags.h"
#include "model/options/option_events.h"
#include "services/math/nearest.h"
#include "ui/buttons/toggle_events.h"
#include "ui/buttons/toggles.h"

namespace game {
namespace {

using Dropdowns = All<NodeList<SelectedDropdownNode>>;

/// The selected entries of the dropdowns, except for the frame rate, which is applied at once.
class Selections {
 public:
  // Stores pointers to the nodes and owns nothing, so an instance is meant to live no longer than
  // the handler that creates it.
  explicit Selections(Dropdowns dropdowns) {
    for (SelectedDropdownNode& dropdown : dropdowns) {
      if (dropdown.Dropdown->Choice != GraphicsChoice::FrameRate) nodes.Add(dropdown.Dropdown->Choice, &dropdown);
    }
  }
  // The added 1 stands for the frame rate, which the constructor skips. With 8 choices, 7 stored
  // nodes are complete.
  bool AreComplete() const { return nodes.size() + 1 == AllOf<GraphicsChoice>().size(); }
  SelectedDropdownNode& NodeOf(GraphicsChoice choice) const { return *nodes.At(choice); }
  int operator[](GraphicsChoice choice) const { return NodeOf(choice).Selection->Index; }
  template <class T>
  const T& Entry(GraphicsChoice choice) const {
    // Goes from the shown index to the option entity at that place in the list, and reads the data
    // attached to it.
    return At(NodeOf(choice).List->Entities, (*this)[choice])->template GetComponentOf<T>();
  }
  std::vector<GraphicsChoice> Choices() const { return nodes.Keys(); }

 private:
  OrderedMap<GraphicsChoice, SelectedDropdownNode*> nodes;
};

/// Connects the widgets of the graphics page with the settings. Applies the selected entries when the player clicks
/// "Apply".
class SettingsScreenSystem : public EntityLookup {
 public:
  using FlagsChanged = OptionComponentChangedEvent<GraphicsFlags>;
  struct FlagsNode : Node {
    Has<GraphicsFlags> Flags;
  };
  struct ToggleNode : Node {
    Has<GraphicsFlagToggle> Binding;
    Has<LabeledToggle> Toggle;
  };
  struct RowNode : Node {
    Has<CustomGraphicsRow> Row;
  };
  struct FooterNode : Node {
    Has<GraphicsPanelFooter> Footer;
  };
  // Matches once AddState has added the state. AddState itself has to ask for the FooterNode,
  // because the state does not exist at that point.
  struct PageNode : FooterNode {
    Has<GraphicsOptionState> State;
  };

  SettingsScreenSystem() {
    On<&SettingsScreenSystem::AddState>();
    On<&SettingsScreenSystem::StoreFlag>();
    On<&SettingsScreenSystem::ShowFlag>();
    On<&SettingsScreenSystem::ShowRow>();
    On<&SettingsScreenSystem::InitialiseSelection>();
    On<&SettingsScreenSystem::StoreChoice>();
    On<&SettingsScreenSystem::WatchMode>();
    On<&SettingsScreenSystem::PushCurrentSelections>();
    On<&SettingsScreenSystem::PushPresetSelections>();
    On<&SettingsScreenSystem::Apply>();
    OnLate<&SettingsScreenSystem::ShowLevels>();
    On<&SettingsScreenSystem::UpdateFooter>();
  }

  void AddState(ComponentAddedEvent&, FooterNode& page) { page.Entity->AddComponentOf<GraphicsOptionState>(); }

  // Stores the flag first, because the rows and the event read the flags afterwards. The rows are
  // updated for whichever flag changed; if it was not the custom flag, they just get the same
  // value again.
  void StoreFlag(AnyOf<ToggleOnEvent, ToggleOffEvent>, ToggleNode& toggle, All<FlagsNode> options,
                 All<NodeList<RowNode>> rows) {
    options->Flags->At(toggle.Binding->Flag) = toggle.Toggle->IsOn();
    for (RowNode& row : rows) row.Row->SetAvailable(options->Flags->Custom);
    ScheduleEvent(FlagsChanged(*options->Flags), *options->Entity);
  }

  void ShowFlag(ComponentAddedEvent&, ToggleNode& toggle, All<FlagsNode> options) {
    toggle.Toggle->SetIsOn(options->Flags->At(toggle.Binding->Flag));
  }

  void ShowRow(ComponentAddedEvent&, RowNode& row, All<FlagsNode> options) {
    row.Row->SetAvailable(options->Flags->Custom);
  }

  // Gives the dropdown its first index from the state. The frame rate is left to
  // FrameRateLimitSystem, which finds its index by value.
  void InitialiseSelection(ComponentAddedEvent&, FilledDropdownNode& dropdown, All<PageNode> page) {
    const GraphicsChoice choice = dropdown.Dropdown->Choice;
    if (choice == GraphicsChoice::FrameRate) return;
    // Set before the selection is added, because WatchMode works on dropdowns with a selection and
    // would otherwise compare with a mode that was never recorded.
    dropdown.Dropdown->WasFullScreen = Screen::FullScreen();
    dropdown.Entity->AddComponentOf<DropdownSelection>(
        [&](DropdownSelection& selection) { selection.Index = page->State->Of(choice).Selected; });
  }

  // Writes an option at once if it has a record and is not locked by the quality level. Display
  // mode, resolution and quality are not stored here. The final event is sent in either case, so
  // the footer is compared again even when nothing was written.
  void StoreChoice(OptionChosenEvent& event, GraphicsDropdownNode& dropdown, All<PageNode> page, Dropdowns dropdowns) {
    const GraphicsChoice choice = dropdown.Dropdown->Choice;
    if (choice == GraphicsChoice::FrameRate) return;
    GameSettings& settings = GameSettings::Existing();
    const bool isLocked = IsLevel(choice) && !settings.CustomGraphics;  // the quality level sets this option
    if (IsOption(choice) && !isLocked) {
      const auto& entry = event.Option->GetComponentOf<GraphicsOptionRecord>();
      IsLevel(choice) ? settings.Set(LevelOption(choice), entry.Level()) : settings.SetGlobalShaderFloat(entry.Value);
      // UpdateFooter skips this choice, so it is not reported as pending. Its Selected index is
      // therefore brought up to date here instead of waiting for Apply.
      if (choice == GraphicsChoice::EffectLimitLevel) (*page->State)[choice].Selected = entry.Level();
    }
    const bool fillsScreen =
        choice == GraphicsChoice::DisplayMode && event.Option->GetComponentOf<OptionValue>().Value == 0;
    // Acts just on the way from a window to the full screen. If the screen is already full, for
    // example when WatchMode follows an outside change, the resolution keeps its entry.
    if (fillsScreen && !Screen::FullScreen()) ChooseDesktopSize(dropdowns);
    ScheduleEventOfTypeOnNode<OptionChangedEvent>(dropdown);
  }

  // Compares the real screen mode with the recorded one on every frame, so the dropdown follows a
  // change made outside this page.
  void WatchMode(FrameEvent&, SelectedDropdownNode& mode, All<PageNode> page) {
    if (mode.Dropdown->Choice != GraphicsChoice::DisplayMode) return;
    if (mode.Dropdown->WasFullScreen != Screen::FullScreen()) Choose(mode, page->State->CurrentModeIndex());
    // Recording the mode here makes one change lead to one selection instead of a new one on each
    // frame.
    mode.Dropdown->WasFullScreen = Screen::FullScreen();
  }

  // Drops pending entries by returning the dropdowns to their Selected indexes. The frame rate
  // needs no such step, because it is applied when chosen.
  void PushCurrentSelections(SettingsScreenPushCurrentSelectionsEvent&, PageNode& page, Dropdowns dropdowns) {
    const Selections shown(dropdowns);
    for (GraphicsChoice choice : shown.Choices()) Choose(shown.NodeOf(choice), page.State->Of(choice).Selected);
  }

  // Covers the dropdowns in Selections; FrameRateLimitSystem::Reset handles the same event for the
  // frame rate.
  void PushPresetSelections(SettingsScreenPushPresetSelectionsEvent&, PageNode& page, Dropdowns dropdowns) {
    const Selections shown(dropdowns);
    for (GraphicsChoice choice : shown.Choices()) Choose(shown.NodeOf(choice), page.State->Of(choice).Preset);
  }

  /// Shows the levels of the applied quality level, unless the player uses custom graphics.
  void ShowLevels(AnyOf<MajorSettingChangedEvent, FlagsChanged>, Node&, All<PageNode> page, Dropdowns dropdowns) {
    for (SelectedDropdownNode& dropdown : dropdowns) {
      const GraphicsChoice choice = dropdown.Dropdown->Choice;
      // HasNewLevels shows the levels once even with custom graphics. Without it, custom levels
      // stay as the player left them.
      if (IsLevel(choice) && (page->State->HasNewLevels || !GameSettings::Existing().CustomGraphics))
        Choose(dropdown, (*page->State)[choice].Selected);
    }
    // Cleared after the loop, so that every level dropdown sees the same value.
    page->State->HasNewLevels = false;
    ScheduleEventOfTypeOnNode<OptionChangedEvent>(*page);
  }

  // Takes over the shown entries. A changed quality continues through MajorSettingChangedEvent to
  // ShowLevels, which then sends the OptionChangedEvent for the footer; otherwise that event is
  // sent directly.
  void Apply(SettingsScreenApplyEvent&, PageNode& page, Dropdowns dropdowns) {
    const Selections shown(dropdowns);
    // Comes first because it compares the shown entries with the Selected indexes, before the loop
    // below starts to overwrite indexes in the same state.
    ApplyWindow(*page.State, shown);
    for (GraphicsChoice choice : shown.Choices()) {
      if (IsOption(choice)) (*page.State)[choice].Selected = shown[choice];
    }
    // Relies on the value that UpdateFooter last stored in the footer, which is also true when
    // just a level differs.
    if (!page.Footer->QualityChanged) return ScheduleEventOfTypeOnNode<OptionChangedEvent>(page);
    GameSettings::Existing().SetQualityLevelIndex(shown[GraphicsChoice::Quality]);
    ScheduleEventOfTypeOnNode<MajorSettingChangedEvent>(shown.NodeOf(GraphicsChoice::Quality));
  }

  // Compares each shown index with two others: Preset decides about the reset button, Selected
  // about pending changes. If the resolution shows 3 while Selected is 2, windowChanged becomes
  // true and qualityChanged stays false, so the general change objects appear without the quality
  // one.
  void UpdateFooter(AnyOf<When<OptionChangedEvent, Node>, When<ComponentAddedEvent, SelectedDropdownNode>>,
                    All<PageNode> page, Dropdowns dropdowns) {
    const Selections shown(dropdowns);
    // Dropdowns get their selections one by one, and this handler runs for each. Until the last
    // one is there, looking up a choice such as Quality could miss its node.
    if (!shown.AreComplete()) return;
    bool qualityChanged = false, windowChanged = false;
    // The frame rate is not among the choices below, so its difference from the preset is the
    // starting value.
    bool differsFromPreset = GameSettings::TargetFrameRate() != GameSettings::NoFrameRateLimit;
    for (GraphicsChoice choice : shown.Choices()) {
      if (choice == GraphicsChoice::EffectLimitLevel) continue;
      const GraphicsOptionState::Indexes indexes = page->State->Of(choice);
      differsFromPreset |= shown[choice] != indexes.Preset;
      // StoreChoice has already applied the shader value, so it counts for the reset button but
      // not as a pending change.
      if (shown[choice] == indexes.Selected || choice == GraphicsChoice::GlobalShaderFloat) continue;
      (IsLevel(choice) || choice == GraphicsChoice::Quality ? qualityChanged : windowChanged) = true;
    }
    const GameSettings& settings = GameSettings::Existing();
    const int level = shown[GraphicsChoice::Quality];
    // With a detected level of 2 and a shown level of 3, the hint is due. Which of the two hints
    // appears depends on whether 3 is already in use.
    page->Footer->ShowAboveDetected(settings.DetectedQuality.Value < level, level == settings.QualityLevelIndex);
    page->Footer->ShowChanged(qualityChanged, qualityChanged || windowChanged);
    page->Footer->ShowReset(differsFromPreset);
  }

 private:
  // Asks the dropdown by event to select the entry; the index is not changed here.
  void Choose(const Node& dropdown, int index) { ScheduleEvent(SelectOptionEvent(index), *dropdown.Entity); }

  /// Chooses the resolution of the desktop for the full screen, because other resolutions look blurred.
  void ChooseDesktopSize(Dropdowns dropdowns) {
    const int desktop = GameSettings::Existing().IndexOfResolution(Display::SystemWidth(), Display::SystemHeight());
    for (SelectedDropdownNode& dropdown : dropdowns) {
      // A negative index means that the desktop size is not in the list. The resolution then keeps
      // its entry.
      if (dropdown.Dropdown->Choice == GraphicsChoice::Resolution && desktop >= 0) Choose(dropdown, desktop);
    }
  }

  static void ApplyWindow(GraphicsOptionState& state, const Selections& shown) {
    GameSettings& settings = GameSettings::Existing();
    const auto isApplied = [&](GraphicsChoice choice) { return shown[choice] == state.Of(choice).Selected; };
    // Must be worked out before the Selected index of the resolution is overwritten below, or a
    // new resolution would look as if it had been applied already.
    const bool isWindowKept = isApplied(GraphicsChoice::DisplayMode) && isApplied(GraphicsChoice::Resolution);
    // Size and maximized state are read before the mode is set, because the calls below can change
    // them.
    const int width = Screen::Width(), height = Screen::Height();
    const bool isMaximized = Screen::IsMaximized();
    const bool windowed = shown.Entry<OptionValue>(GraphicsChoice::DisplayMode).Value == 1;
    GameSettings::SetFullScreen(windowed);
    // Gives WatchMode the requested mode to compare with, instead of the one from before this
    // call.
    shown.NodeOf(GraphicsChoice::DisplayMode).Dropdown->WasFullScreen = !windowed;
    const auto& size = shown.Entry<ResolutionOptionSize>(GraphicsChoice::Resolution);
    state[GraphicsChoice::Resolution].Selected = settings.IndexOfResolution(size.Width, size.Height);
    GameSettings::SetResolutionAndMode(size.Width, size.Height, windowed);
    if (isWindowKept && windowed) {  // restores the size that the player gave the window
      Screen::SetResolution(width, height, false);
      Screen::SetMaximized(isMaximized);
    }
    settings.Resolution = settings.NearestResolution(size.Width, size.Height);
    settings.Windowed = windowed;
    if (!isWindowKept) ResolutionConfirm::Apply();  // the player has chosen a size, so no question is needed
  }
};
INSTALL("SettingsInstaller.Install", 3, SettingsScreenSystem);

/// Offers the resolutions that were found at start-up.
class ResolutionOptionsSystem : public EntityLookup {
 public:
  ResolutionOptionsSystem() { On<&ResolutionOptionsSystem::BuildOptions>(); }

  // Keeps the order of AvailableResolutions and leaves none out, because ChooseDesktopSize uses
  // the result of IndexOfResolution as the number of an option.
  void BuildOptions(ComponentAddedEvent&, GraphicsDropdownNode& dropdown) {
    if (dropdown.Dropdown->Choice != GraphicsChoice::Resolution) return;
    for (const Resolution& offered : GameSettings::Existing().AvailableResolutions) {
      IEntity& option = dropdown.Dropdown->AddOption(CreateEntity("resolution"),
                                                     FormatText("{0} x {1}", offered.Width, offered.Height));
      // Keeps the size as numbers next to the text, so ApplyWindow can read it without parsing
      // "1920 x 1080".
      auto& size = option.AddComponentOf<ResolutionOptionSize>();
      size.Width = offered.Width;
      size.Height = offered.Height;
    }
    // Comes after the loop, so the list is published with its options complete.
    dropdown.Dropdown->Publish(*dropdown.Entity);
  }
};
INSTALL("SettingsInstaller.Install", 2, ResolutionOptionsSystem);

/// Handles the frame-rate limit, which the player can choose while vertical sync is off.
class FrameRateLimitSystem : public EntityLookup {
 public:
  struct LimitNode : FilledDropdownNode {
    Has<FrameRateRowView> Row;
  };

  FrameRateLimitSystem() {
    On<&FrameRateLimitSystem::InitialiseSelection>();
    On<&FrameRateLimitSystem::Reset>();
    On<&FrameRateLimitSystem::StoreChoice>();
    OnLate<&FrameRateLimitSystem::UpdateRowAtStart>();
    On<&FrameRateLimitSystem::UpdateRow>();
  }

  // Finds the option whose rate is nearest to the value. With 30, 60 and 120, a value of 75 is 45,
  // 15 and 45 away, which gives index 1. The list must not be empty.
  static int ClosestOptionIndex(const LimitNode& limit, int value) {
    const auto& options = limit.List->Entities;
    const auto& nearest =
        Nearest(options, [value](const auto& option) { return std::abs(std::int64_t{RateOf(*option)} - value); });
    // Turns the reference into an index by its distance from the start of the list. This needs a
    // reference to the element itself; a copy would give a meaningless distance.
    return static_cast<int>(&nearest - options.data());
  }

  void InitialiseSelection(ComponentAddedEvent&, LimitNode& limit) {
    const int index = ClosestOptionIndex(limit, GameSettings::TargetFrameRate());
    limit.Entity->AddComponentOf<DropdownSelection>([index](DropdownSelection& selection) { selection.Index = index; });
  }

  // Also listens to the preset event, since SettingsScreenSystem leaves the frame rate out when it
  // selects the presets.
  void Reset(AnyOf<FrameRateLimitResetEvent, SettingsScreenPushPresetSelectionsEvent>, Node&, All<LimitNode> limit) {
    ScheduleEvent(SelectOptionEvent(ClosestOptionIndex(*limit, GameSettings::NoFrameRateLimit)), *limit->Entity);
  }

  // Applies the rate at once. The event then lets UpdateFooter compare the new target rate with
  // the unlimited one.
  void StoreChoice(OptionChosenEvent& event, LimitNode& limit) {
    GameSettings::SetTargetFrameRate(RateOf(*event.Option));
    ScheduleEventOfTypeOnNode<OptionChangedEvent>(limit);
  }

  // Covers the time before the first OptionChangedEvent, when a dropdown has just received its
  // selection.
  void UpdateRowAtStart(ComponentAddedEvent&, SelectedDropdownNode&, All<LimitNode> limit) { EnableRow(*limit); }
  void UpdateRow(OptionChangedEvent&, Node&, All<LimitNode> limit) { EnableRow(*limit); }

 private:
  static void EnableRow(const LimitNode& limit) {
    // Leaves the row as it is while no settings instance exists.
    if (*GameSettings::Instance) limit.Row->SetInteractable(GameSettings::IsVSyncOff());
  }
  static int RateOf(const IEntity& option) { return option.GetComponentOf<GraphicsOptionRecord>().Level(); }
};
INSTALL("SettingsInstaller.Install", 5, FrameRateLimitSystem);

}  // namespace
}  // namespace game
