/*
 * Builds the Game page and keeps its widgets and the option components in step. Each option widget
 * carries an OptionWidget that names its option, and the binding system uses that name to find the
 * flag to read or write. A change by the player is written into the component first and then
 * announced on the options entity, which in turn updates the reset buttons and the hint. The
 * volume rows have no OptionWidget, so these systems leave them alone and VolumeControl serves
 * them.
 */
#include "menus/settings/game_page.h"

#include "audio/mixing/volume_settings.h"
#include "audio/players/sound_prefabs.h"
#include "framework/system.h"
#include "menus/settings/settings_screen.h"
#include "model/options/option_events.h"
#include "platform/ui/ui.h"
#include "ui/building/toggle_mark.h"
#include "ui/buttons/slider_events.h"
#include "ui/buttons/toggle_events.h"
#include "ui/buttons/toggles.h"
#include "ui/gauges/fill_bar.h"
#include "ui/input/entity_event_trigger.h"

namespace game {
namespace {

/// Connects the toggles and the slider of the Game page with the options.
class OptionBindingSystem : public EntityLookup {
 public:
  struct OptionsNode : Node {
    Has<HitMarksOption> HitMarks;
    Has<FloatingNumbersOption> FloatingNumbers;
    Has<CameraShakeOption> CameraShake;
    Has<ToggleGroupComponent> Group;
    Has<ToggleAvailabilityComponent> Available;
    Has<ToggleSliderComponent> Mouse;
  };
  using WidgetNode = NodeWith<OptionWidget>;
  struct ToggleNode : WidgetNode {
    Has<LabeledToggle> Toggle;
  };
  using PageNode = NodeWith<OptionPage>;

  OptionBindingSystem() {
    On<&OptionBindingSystem::ShowRows>();
    On<&OptionBindingSystem::ShowWidget>();
    On<&OptionBindingSystem::StoreToggle>();
    On<&OptionBindingSystem::StoreLevel>();
    On<&OptionBindingSystem::AllowResets>();
    OnLate<&OptionBindingSystem::ShowAll>();
  }

  // Sets the first state of the page. Later changes come from other handlers: StoreToggle for the
  // mouse row, ShowHint for the hint and AllowResets for the buttons. The zoom and aim rows are
  // set only here.
  void ShowRows(ComponentAddedEvent&, PageNode& page, All<OptionsNode> options) {
    page.Its->MouseRow->SetActive(options->Mouse->ToggleA);
    page.Its->HitMarksHint->SetActive(!options->HitMarks->IsOn);
    page.Its->UsualZoomRow->SetActive(options->Available->AllowC);
    page.Its->AimWithoutKeyRow->SetActive(options->Available->AllowD);
    AllowResetsOn(*page.Its, *options);
  }

  void ShowWidget(ComponentAddedEvent&, WidgetNode& widget, All<OptionsNode> options) {
    // Only the sensitivity slider has a binder. Bound to the widget's own entity, its events
    // arrive at StoreLevel together with the right WidgetNode.
    if (auto slider = widget.Its->GetComponent<SliderEventBinder>()) slider->Bind(*widget.Entity);
    Show(*widget.Its, *options);
  }

  // Registered with OnLate so that handlers which restore the defaults can run first; otherwise
  // the widgets would show the old values.
  void ShowAll(AnyOf<ToggleGroupResetEvent, ToggleSliderResetEvent>, Node&, All<OptionsNode> options,
               All<NodeList<WidgetNode>> widgets) {
    for (WidgetNode& widget : widgets) Show(*widget.Its, *options);
  }

  void StoreToggle(AnyOf<ToggleOnEvent, ToggleOffEvent>, ToggleNode& widget, All<OptionsNode> options,
                   All<PageNode> page) {
    WithFlag(widget.Its->Option, *options, [&](auto& component, bool& flag) {
      // The flag is a reference into the component, so this assignment already changes the option.
      // The event below must come after it, because its receivers read the new value.
      flag = widget.Toggle->IsOn();
      if (widget.Its->Option == PlayerOption::MouseAim) page->Its->MouseRow->SetActive(flag);
      ScheduleEvent(OptionComponentChangedEvent(component), *options->Entity);
    });
  }

  // Does not look at the widget's option: whichever option widget sends slider events sets the
  // mouse level. A second slider option would need a check here.
  void StoreLevel(AnyOf<SliderValueEvent, SliderEndEvent>, WidgetNode& widget, All<OptionsNode> options) {
    options->Mouse->Level = widget.Its->GetComponent<Slider>()->Value();
    ScheduleEvent(OptionComponentChangedEvent(*options->Mouse), *options->Entity);
  }

  void AllowResets(
      AnyOf<OptionComponentChangedEvent<ToggleGroupComponent>, OptionComponentChangedEvent<ToggleSliderComponent>>,
      OptionsNode& options, All<PageNode> page) {
    AllowResetsOn(*page->Its, options);
  }

 private:
  static void AllowResetsOn(OptionPage& page, OptionsNode& options) {
    using Mouse = ToggleSliderComponent;
    // The comparison is exact, so a slider that stops just beside the default still counts as
    // changed.
    bool isMouseChanged = options.Mouse->Level != Mouse::LevelKey.Default;
    EachSwitchOf<Mouse>([&](const PlayerSwitch<Mouse>& each) {
      // Defaults are stored as numbers, where 1 means on. With a default of 1 and the switch off,
      // false != true gives a change. The |= keeps an earlier difference, so one changed switch is
      // enough.
      isMouseChanged |= (*options.Mouse).*each.IsOn != (each.Stored.Default == 1);
    });
    page.MouseReset->SetInteractable(isMouseChanged);
    page.SteeringReset->SetInteractable(options.Group->OptionA);
  }

  static void Show(OptionWidget& widget, OptionsNode& options) {
    // Slider widgets end here because they show the level and have no LabeledToggle.
    if (auto slider = widget.GetComponent<Slider>()) return slider->SetValue(options.Mouse->Level);
    WithFlag(widget.Option, options, [&](auto&, bool flag) { widget.GetComponent<LabeledToggle>()->SetIsOn(flag); });
  }

  // Calls use with the component that holds the option's flag and with the flag itself. The
  // entries of PlayerSwitches have different component types, so use must accept any of them. If
  // no entry names the option, nothing is called.
  static void WithFlag(PlayerOption option, OptionsNode& options, const auto& use) {
    const auto useNamed = [&]<class C>(const PlayerSwitch<C>& each) {
      if (each.Option != option) return;
      C& component = options.Entity->GetComponentOf<C>();
      use(component, component.*each.IsOn);
    };
    // The fold visits every entry, and useNamed returns at once for those with another option.
    std::apply([&](const auto&... each) { (useNamed(each), ...); }, PlayerSwitches);
  }
};
INSTALL("SettingsInstaller.Install", 500, OptionBindingSystem);

class ToggleOptionViewSystem : public EntityLookup {
 public:
  ToggleOptionViewSystem() { On<&ToggleOptionViewSystem::ShowHint>(); }

  void ShowHint(OptionComponentChangedEvent<HitMarksOption>& event, Node&, All<NodeWith<OptionPage>> page) {
    // Reads the component from the event, so this handler does not need the options node.
    page->Its->HitMarksHint->SetActive(!event.Component->IsOn);
  }
};
INSTALL("SettingsInstaller.Install", 500, ToggleOptionViewSystem);

Ref<Slider> AddSlider(GameObject& widget) {
  Ui::OwnEntity(widget);
  return FillBar::MakeSlider(widget);
}

/// Adds the widget of an option. Returns the row.
Ref<GameObject> AddOption(GameObject& column, PlayerOption option) {
  const bool isSlider = option == PlayerOption::Sensitivity;
  const Ref<GameObject> widget =
      isSlider ? SettingsScreen::AddRow(column, NameOf(option)) : SettingsScreen::AddSwitch(column, NameOf(option));
  widget->AddComponent<OptionWidget>()->Option = option;
  if (isSlider) {
    AddSlider(*widget)->SetMinValue(0.05f);  // at 0 the mouse would do nothing
    widget->AddComponent<SliderEventBinder>();
  }
  // The widget is only the control. Its parent row also holds the caption, so hiding the returned
  // object hides both.
  return widget->GetTransform()->Parent()->GetGameObject();
}

/// Adds the toggle that switches the sound on and off. It is between the caption and the slider.
Ref<Toggle> AddAudible(GameObject& widget) {
  constexpr float slider = 208, height = 40;
  Ui::Place(widget, {1, 0.5f}, {-slider / 2, 0}, {slider, height});
  GameObject& row = *widget.GetTransform()->Parent()->GetGameObject();
  const Ref<Toggle> audible = Ui::Checkbox(row, "Audible");
  // Offsets count from the middle of the row's right edge. The slider's centre is at -104, so it
  // covers -208 to 0, and the toggle's centre lies half its own width further left, which makes
  // the two touch. The caption then ends where the toggle begins.
  Ui::Place(*audible->GetGameObject(), {1, 0.5f}, {-slider - ToggleMark::Width / 2, 0}, {ToggleMark::Width, height});
  Ui::Inset(*row.GetTransform()->Find("Caption")->GetGameObject(), 0, slider + ToggleMark::Width);
  return audible;
}

/// Adds a sample sound that plays while the player changes the volume.
void AddPreview(GameObject& widget, const Ref<Slider>& slider, int channel) {
  const GameMixers& mixers = GameMixers::Get();
  // Indexed by channel, so the order must match the names in AddVolumes: battle, music, interface.
  const std::array<SoundRecipe, 3> samples{{{"VehicleStart", 1.2f, mixers.Surroundings},
                                            {"BackStinger", 1.5f, mixers.Music},
                                            {"PopupOpens", 0.6f, mixers.InterfaceSounds}}};
  const auto preview = widget.AddComponent<VolumeSliderPreview>();
  preview->Slider = slider;
  preview->Source = AddSound(widget, samples[channel]);
}

void AddVolumes(GameObject& column) {
  SettingsScreen::AddHeading(column, "settingsSound");
  constexpr std::string_view names[] = {"BattleVolume", "MusicVolume", "InterfaceVolume"};
  // The index serves as the position in names, as the channel of the control and as the position
  // of the sample sound. A fourth name therefore needs a fourth sample, or AddPreview reads past
  // the end of its array.
  for (int channel = 0; channel < std::ssize(names); ++channel) {
    Ref<GameObject> widget = SettingsScreen::AddRow(column, names[channel]);
    auto control = widget->AddComponent<VolumeControl>();
    control->Channel = channel;
    control->Slider = AddSlider(*widget);
    control->Slider->SetMinValue(AudioVolumeSettings::QuietestVolume);
    control->Slider->SetMaxValue(AudioVolumeSettings::LoudestVolume);
    control->Audible = AddAudible(*widget);
    AddPreview(*widget, control->Slider, channel);
  }
}

}  // namespace

void BuildGamePage(GameObject& object) {
  using enum PlayerOption;
  Ui::OwnEntity(object);
  // The columns below fill the fields of this component as they create the rows. ShowRows uses
  // them without a null check, so all of them must be set before it handles the page.
  auto page = object.AddComponent<OptionPage>();
  SettingsScreen::AddColumns(object, [&](GameObject& columns) {
    SettingsScreen::AddColumn(columns, "Battle", [&](GameObject& column) {
      SettingsScreen::AddHeading(column, "settingsBattle");
      AddOption(column, HitMarks);
      page->HitMarksHint = SettingsScreen::AddNote(column, "HitMarksHint");
      for (PlayerOption option : {FloatingNumbers, CameraShake, InvertReverse, LockCursor}) AddOption(column, option);
      page->SteeringReset = EntityEvents::AddButton<ToggleGroupResetEvent>(*SettingsScreen::AddRow(column, "Steering"),
                                                                           "Reset", "settingsReset");
    });
    SettingsScreen::AddColumn(columns, "Mouse", [&](GameObject& column) {
      SettingsScreen::AddHeading(column, "settingsMouse");
      AddOption(column, MouseAim);
      page->MouseRow = AddOption(column, InvertMouse);
      AddOption(column, Sensitivity);
      page->UsualZoomRow = AddOption(column, UsualZoom);
      page->AimWithoutKeyRow = AddOption(column, AimWithoutKey);
      page->MouseReset = EntityEvents::AddButton<ToggleSliderResetEvent>(*SettingsScreen::AddRow(column, "Mouse"),
                                                                         "Reset", "settingsReset");
    });
    SettingsScreen::AddColumn(columns, "Sound", &AddVolumes);
  });
}

}  // namespace game
