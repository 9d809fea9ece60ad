/*
 * Builds the paint studio in code and defines it as the scene that the console command `studio`
 * loads. `BuildStudio` goes from the vehicle to the cameras, the additional views and the canvas,
 * because later parts are wired to objects of earlier ones. The `StudioController` connects them:
 * it holds the selected vehicle and the views, and the panels turn its input off and on. The
 * helpers create one object or control each and return it, and their callers store it in the
 * fields of the components.
 */
#include "app/scenes/studio_scene.h"

#include "app/prefabs/vehicle_prefabs.h"
#include "app/scenes/scene_loader.h"
#include "battle/camera/mouse_orbit.h"
#include "devtools/console/dev_console.h"
#include "devtools/performance/frame_rate_meter.h"
#include "devtools/studio/paint_editor.h"
#include "devtools/studio/studio_controller.h"
#include "framework/system.h"
#include "model/session.h"
#include "model/vehicle/model_objects.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_system.h"
#include "platform/ui/raycaster.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

// Takes the model from the game's own hull prefab, so a change of that model also shows in the
// studio. The prefab must have a `ModelAttachmentSource`.
Ref<GameObject> HullLook() { return VehiclePrefabs::Hull()->GetComponent<ModelAttachmentSource>()->Attachment; }

/// Creates a prefab with the look of the game's hull and the mount for a turret, without the parts for a battle.
Ref<GameObject> HullPrefab(const std::string& name, float scale) {
  return GameObject::Prefab(name, [=](GameObject& hull) {
    // The scale is set on the root and not on the copies, so it applies to the look and to the
    // turret mount together.
    hull.GetTransform()->SetLocalScale(Vector3::One * scale);
    Object::Instantiate(HullLook(), hull.GetTransform());
    Object::Instantiate(VehiclePrefabs::Hull()->GetComponentInChildren<MountPointMarker>(true), hull.GetTransform());
  });
}

// Has the same two scales as `HullPrefab`, so that a turret of 1.25 suits the mount on a hull of
// 1.25.
Ref<GameObject> TurretPrefab(const std::string& name, float scale) {
  return GameObject::Prefab(name, [=](GameObject& turret) {
    turret.GetTransform()->SetLocalScale(Vector3::One * scale);
    Object::Instantiate(VehiclePrefabs::TurretView(), turret.GetTransform());
  });
}

// Puts the catalogue, the selector and the vehicle on one object. `AddRig` later aims at this
// object through the transform of the selector.
Ref<VehicleSelector> AddVehicle(GameObject& parent) {
  const Ref<GameObject> object = parent.Child("Vehicle");
  const Ref<StudioCatalogue> catalogue = object->AddComponent<StudioCatalogue>();
  // The heavy parts are the medium parts at 1.25 times the size, not models of their own. Hulls
  // and turrets are listed in the same order.
  catalogue->BaseParts = {HullPrefab("Medium hull", 1), HullPrefab("Heavy hull", 1.25f)};
  catalogue->MountedParts = {TurretPrefab("Medium turret", 1), TurretPrefab("Heavy turret", 1.25f)};
  // Each colour gets a child object with its own `VehiclePaint`, so the list holds three separate
  // components in the order of these colours.
  for (const Color32 color : {Color32(64, 102, 51), Color32(194, 170, 120), Color32(225, 230, 235)}) {
    catalogue->PaintList.push_back(object->Child("Paint")->AddComponent<VehiclePaint>());
    catalogue->PaintList.back()->Color = color;
  }
  const Ref<VehicleSelector> selector = object->AddComponent<VehicleSelector>();
  selector->Catalogue = catalogue;
  selector->Vehicle = object->AddComponent<StudioVehicle>();
  return selector;
}

/// Adds a hull without a turret, for an additional view.
Ref<GameObject> AddExhibit(GameObject& parent, const std::string& name, const Vector3& angles) {
  // The exhibit starts inactive and must be activated by the component that receives it. The
  // angles turn the exhibit itself: {0, 0, 90} lays the hull on its side, and {0, 0, 180} turns it
  // upside down.
  return parent.Child(name, [&](GameObject& exhibit) {
    exhibit.SetActive(false);
    exhibit.GetTransform()->SetLocalEulerAngles(angles);
    Object::Instantiate(HullLook(), exhibit.GetTransform());
  });
}

Ref<Camera> AddCamera(GameObject& rig, const std::string& name, int clearFlags) {
  const Ref<GameObject> object = rig.Child(name);
  // Switched off before the camera is added, so that the new camera draws nothing until its object
  // is activated. The cameras share one tag, so activating several at once would leave more than
  // one main camera.
  object->SetActive(false);
  object->Tag = "MainCamera";
  const Ref<Camera> camera = object->AddComponent<Camera>();
  camera->ClearFlags = clearFlags;
  return camera;
}

Ref<StudioCameraRig> AddRig(GameObject& root, const Ref<Transform>& target) {
  const Ref<Transform> home = root.Child("CameraHome")->GetTransform();
  // The position must be set before `LookAt`, which derives the rotation from it. Seen from a
  // target at the origin of the root, the home is sqrt(36 + 16 + 64), or about 10.8 units, away.
  home->SetLocalPosition({6, 4, 8});
  home->LookAt(target->Position());

  const Ref<GameObject> object = root.Child("Cameras");
  const Ref<StudioCameraRig> rig = object->AddComponent<StudioCameraRig>();
  rig->Orbit = object->AddComponent<OrbitCamera>();
  rig->Orbit->Target = target;
  rig->Orbit->Home = home;
  rig->Orbit->AutoRotateSpeed = 15;
  rig->AltControl = object->AddComponent<MouseOrbitBehaviour>();
  // Comes after the target, the home and both controls are set, so that the rig is complete when
  // it selects one of them.
  rig->UseOrbit();

  // The rig keeps the cycler. The reference only shortens the lines that fill it.
  ViewModeCycler& modes = *(rig->ModeCycler = object->AddComponent<ViewModeCycler>());
  modes.PrimaryObject = AddCamera(*object, "Sky", CameraClear::Skybox);
  modes.SharedObject = AddCamera(*object, "Plain", CameraClear::Color);
  modes.Entries = {Color::Clear, Color::White, Color::Green};
  modes.LastA = AddCamera(*object, "Comparing", CameraClear::Skybox)->GetGameObject();
  modes.LastB = AddExhibit(root, "Neighbour", Vector3::Zero);
  // Moves the neighbour 5 units along x, because the vehicle gets no position of its own and both
  // would otherwise stand in the same place.
  modes.LastB->GetTransform()->SetLocalPosition({5, 0, 0});
  return rig;
}

// Creates a child with the component `T` and gives it the common look of controls. Dropdowns,
// input fields and toggles come from here, so a change of the look reaches all three.
template <class T>
Ref<T> AddControl(GameObject& parent, std::string_view name) {
  return Ui::Add<T>(parent, name, [](T& control) { UiSurface::Control(*control.GetGameObject()); });
}

Ref<Button> AddButton(GameObject& parent, std::string_view caption) {
  const Ref<Button> button = Ui::AddButton(parent, caption);
  // Writes the caption into the label as it stands. The button must therefore already have a
  // `Text` on it or below it.
  button->GetComponentInChildren<Text>(true)->SetContent(std::string(caption));
  return button;
}

/// Chooses the next option of the dropdown on the same object when the dropdown is clicked.
class OptionStepper : public Behaviour, public IPointerClickHandler {
 public:
  void OnPointerClick(PointerEventData*) override {
    Dropdown& choice = *GetComponent<Dropdown>();
    // The remainder leads from the last option back to the first: with three options, value 2
    // gives (2 + 1) % 3 = 0. Without the check for an empty list, this would divide by zero.
    if (choice.IsInteractable() && !choice.Options.empty())
      choice.SetValue((choice.Value() + 1) % static_cast<int>(choice.Options.size()));
  }
};

// Without options the dropdown starts empty, as for the pictures and presets. A click then does
// nothing until another component has filled the list.
Ref<Dropdown> AddDropdown(GameObject& parent, std::string_view name, const std::vector<std::string>& options = {}) {
  const Ref<Dropdown> dropdown = AddControl<Dropdown>(parent, name);
  dropdown->CaptionText = Ui::Label(*dropdown->GetGameObject(), "Label");
  dropdown->AddOptions(options);
  dropdown->GetGameObject()->AddComponent<OptionStepper>();
  return dropdown;
}

Ref<InputField> AddField(GameObject& parent, std::string_view name) {
  const Ref<InputField> field = AddControl<InputField>(parent, name);
  field->TextComponent = Ui::Label(*field->GetGameObject(), "Label");
  return field;
}

// The caption is both the name of the row and its visible text. Callers add their controls to the
// returned row, and some also put the component that manages them there.
GameObject& AddLine(GameObject& parent, std::string_view caption) {
  GameObject& line = *Ui::Row(parent, caption);
  Ui::Label(line, "Caption")->SetContent(std::string(caption));
  return line;
}

// `Picker` needs the fields `Library` and `Dropdown` and the method `EnableControls`. The caller
// adds what differs: the mode for a pattern, the value field for a mask.
template <class Picker>
Ref<Picker> AddPicker(GameObject& line, const Ref<TextureLibrary>& library) {
  const Ref<Picker> picker = line.AddComponent<Picker>();
  picker->Library = library;
  picker->Dropdown = AddDropdown(line, "Picture");
  picker->Dropdown->OnValueChanged.Wire(picker, &Picker::EnableControls);
  return picker;
}

Ref<Slider> AddSlider(GameObject& line) { return FillBar::MakeSlider(*Ui::Child(line, "Value")); }

Ref<ToggleSlider> AddOption(GameObject& line) {
  const Ref<ToggleSlider> option = line.AddComponent<ToggleSlider>();
  option->Toggle = AddControl<Toggle>(line, "Switch");
  const Ref<Image> mark = Ui::Picture(*option->Toggle->GetGameObject(), "Mark");
  mark->SetColor(UiSurface::Main);
  // Sets the first state by hand, because the listener on the next line acts only when the value
  // changes.
  mark->GetGameObject()->SetActive(option->Toggle->IsOn());
  option->Toggle->OnValueChanged.Wire(mark->GetGameObject(), &GameObject::SetActive);
  option->Slider = AddSlider(line);
  // Wired after the slider is assigned, so that the option is complete when the switch first
  // reports a change.
  option->Toggle->OnValueChanged.Wire(option, &ToggleSlider::SetOnAndRefresh);
  return option;
}

GameObject& AddSidePanel(GameObject& canvas, std::string_view name, float height) {
  GameObject& panel = *Ui::Column(canvas, name);
  // Anchored to the upper right corner, with the offset to the panel's centre. The right edge is
  // at -220 + 400 / 2 = -20. With a height of 440 the centre is at -240 and the upper edge at -20,
  // so panels of different heights keep the same margin. The editor and the list share this
  // corner.
  Ui::Place(panel, {1, 1}, {-220, -20 - height / 2}, {400, height});
  return panel;
}

/// Adds the editor for a paint. While it is open, the studio ignores its keys, because the player types into the
/// fields.
Ref<EditorView> AddEditorView(GameObject& panel, const Ref<StudioPanels>& panels, const Ref<StudioController>& keys) {
  const Ref<EditorView> view = panel.AddComponent<EditorView>();
  view->ColourField = AddField(AddLine(panel, "Colour"), "Value");
  view->Pattern = AddPicker<PatternPicker>(AddLine(panel, "Pattern"), panels->Textures);
  // Added to the object of the picker, which is the row itself, so the mode stands in the same
  // line as the picture.
  view->Pattern->ModeDropdown = AddDropdown(*view->Pattern->GetGameObject(), "Mode", {"None", "Tiled", "Stretched"});
  view->Mask = AddPicker<MaskPicker>(AddLine(panel, "Mask"), panels->Textures);
  view->Mask->ValueField = AddField(*view->Mask->GetGameObject(), "Value");
  GameObject& strength = AddLine(panel, "Strength");
  view->PatternSlider = strength.AddComponent<SliderField>();
  view->PatternSlider->Slider = AddSlider(strength);
  view->OptionA = AddOption(AddLine(panel, "Option A"));
  view->OptionB = AddOption(AddLine(panel, "Option B"));
  Ui::Label(panel, "Note")->SetContent("Mask and options are saved, but not drawn here.");

  const Ref<Button> save = AddButton(panel, "Save"), back = AddButton(panel, "Back"),
                    reload = AddButton(panel, "Reload");
  save->OnClick.Wire(panels, &StudioPanels::SaveAndClose);
  back->OnClick.Wire(panels, &StudioPanels::ShowList);
  reload->OnClick.Wire(panels, &StudioPanels::ReloadTextures);
  // Both buttons leave the editor, so both turn the keys on again after `New paint` has turned
  // them off. `Reload` stays in the editor and must not do so. Another button that closes the
  // editor needs this wiring too.
  for (const Ref<Button>& closing : {save, back}) closing->OnClick.Wire(keys, &StudioController::EnableInput);
  view->SaveButton = save;
  view->BackButton = back;
  view->ReloadButton = reload;
  return view;
}

Ref<PresetListView> AddListView(GameObject& panel, const Ref<StudioPanels>& panels, const Ref<StudioController>& keys) {
  const Ref<PresetListView> view = panel.AddComponent<PresetListView>();
  view->Presets = panel.AddComponent<PresetDropdown>();
  view->Presets->Library = panels->Presets;
  view->Presets->Dropdown = AddDropdown(panel, "Preset");
  BoxLayout::KeepHeight(*view->Presets->Dropdown->GetGameObject(), 32);
  view->Presets->Dropdown->OnValueChanged.Wire(panels, &StudioPanels::PresetChosen);
  const Ref<Button> create = AddButton(panel, "New paint");
  create->OnClick.Wire(panels, &StudioPanels::NewPaint);
  create->OnClick.Wire(keys, &StudioController::DisableInput);
  AddButton(panel, "Reload")->OnClick.Wire(panels, &StudioPanels::ReloadTextures);
  return view;
}

// The libraries and the paint editor must be in `panels` before the two views are built, because
// the views copy references to the libraries. The vehicle is copied from the selector, so
// `AddVehicle` must have run.
void AddPaintPanels(GameObject& canvas, const Ref<StudioController>& keys) {
  const Ref<StudioPanels> panels = canvas.AddComponent<StudioPanels>();
  panels->Textures = canvas.AddComponent<TextureLibrary>();
  panels->Presets = canvas.AddComponent<PresetLibrary>();
  panels->Editor = canvas.AddComponent<PaintEditor>();
  panels->Editor->Vehicle = keys->Selector->Vehicle;
  panels->Editor->Presets = panels->Presets;
  panels->Switcher = canvas.AddComponent<PanelSwitcher>();
  panels->Switcher->Editor = AddEditorView(AddSidePanel(canvas, "Editor", 440), panels, keys);
  panels->Switcher->List = AddListView(AddSidePanel(canvas, "List", 144), panels, keys);
}

void AddViewPanel(GameObject& canvas, const Ref<StudioController>& keys) {
  GameObject& panel = *Ui::Column(canvas, "View");
  // Anchored to the lower left corner with a margin of 20: 270 - 500 / 2 = 20 across and 124 - 208
  // / 2 = 20 up.
  Ui::Place(panel, {0, 0}, {270, 124}, {500, 208});
  keys->ModelView = Ui::Column(panel, "Names");
  // The first two labels are children of `ModelView` and disappear with it. The label for the pose
  // is outside and stays.
  keys->Labels = {Ui::Label(*keys->ModelView, "Base"), Ui::Label(*keys->ModelView, "Mounted"),
                  Ui::Label(panel, "Pose")};
  // `SelectView` gets the index of the choice. After the vehicle at 0, the options follow the
  // order of `ViewObject1` to `ViewObject3` in `BuildStudio`, so change both places together.
  AddDropdown(panel, "Choice", {"Vehicle", "Hull", "Hull on its side", "Hull from below"})
      ->OnValueChanged.Wire(keys, &StudioController::SelectView);
}

void BuildStudio(GameObject& root) {
  const Ref<StudioController> keys = root.AddComponent<StudioController>();
  keys->Selector = AddVehicle(root);
  keys->Rig = AddRig(root, keys->Selector->GetTransform());
  keys->ViewObject1 = AddExhibit(root, "Hull", Vector3::Zero);
  keys->ViewObject2 = AddExhibit(root, "HullOnItsSide", {0, 0, 90});
  keys->ViewObject3 = AddExhibit(root, "HullFromBelow", {0, 0, 180});

  const Ref<AnyClickEvent> click = root.AddComponent<AnyClickEvent>();
  // Binds `false` as the argument, so a click stops the automatic rotation of the orbit camera.
  click->Event.Wire(keys->Rig->Orbit, &OrbitCamera::SetAutoRotate, false);
  keys->InputBehaviour = click;
  root.AddComponent<FrameRateMeter>();

  // The canvas comes last, because its panels use the selector and wire their events to the
  // controller.
  root.Child("Canvas", [&](GameObject& canvas) {
    canvas.AddComponent<Canvas>();
    canvas.AddComponent<GraphicRaycaster>();
    canvas.AddComponent<EventSystem>();
    AddViewPanel(canvas, keys);
    AddPaintPanels(canvas, keys);
  });
}

// Defines the scene during static initialisation. The comma operator runs the call and then gives
// `true` to the constant. The studio itself is created only when the scene manager calls the
// lambda.
const bool isDefined = (SceneManager::Define(StudioScene, [] { GameObject::Create("Studio", &BuildStudio); }), true);

/// Adds a console command that opens the studio.
class StudioCommandSystem : public EntityLookup {
 public:
  StudioCommandSystem() { OnLate<&StudioCommandSystem::AddCommand>(); }
  // Runs when an entity gets a session, so the command does not exist before that. Text typed
  // after the command has no effect.
  void AddCommand(ComponentAddedEvent&, NodeWith<SessionComponent>&) {
    DevConsole::AddCommand("studio", "Leaves the game for the paint studio",
                           [](const std::string&) { SceneLoader::LoadScene(StudioScene); });
  }
};
INSTALL("ExtensionInstaller.Install", 500, StudioCommandSystem);

}  // namespace

}  // namespace game
