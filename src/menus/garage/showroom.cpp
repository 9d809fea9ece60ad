#include "menus/containers/showroom.h"

#include "menus/garage/vehicle_preview.h"
#include "model/vehicle/shown_vehicle.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/screen_grade.h"
#include "platform/graphics/shader.h"
#include "render/postfx/post_fx_quality.h"
#include "services/math/game_layers.h"
#include "ui/building/ui_tree.h"
#include "ui/layout/sideways_slide.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {
namespace {

constexpr int FloorLayer = ObjectLayers::ShowroomFloor, VehicleLayer = ObjectLayers::ShownVehicle,
              ItemLayer = ObjectLayers::ShownItem;

/// Shows the player's vehicle or the selected item, depending on the menu's current screen.
class ShowroomCamera : public Behaviour, public CameraListener {
 public:
  static constexpr float FieldOfView = 30;            // degrees
  static constexpr float NarrowestAspect = 4.0f / 3;  // in narrower windows the field of view grows

  Ref<PreviewSlot> Item;
  Ref<CursorVisibility> Slider;
  float DetailsShift = 0.2f, ContentsShift = 0.5f;  // camera shift next to details, and next to a long list
  FIELDS(Behaviour, Item, Slider, DetailsShift, ContentsShift)

  void LateUpdate() override {
    const Ref<ScreenStateManager> menu = ScreenStateManager::Instance();
    if (!menu) return;  // the menu is being closed
    const ScreenState screen = menu->State();
    const bool hadContents = std::exchange(showsContents, ShowsContents(screen));
    // `ItemTabScreen` moves the camera itself.
    const bool hasTurned = screen != shown && screen != ScreenState::ItemTabs;
    if (hasTurned || showsContents != hadContents)
      Slider->StartTimer(showsContents ? ContentsShift : screen == ScreenState::ItemCarousel ? DetailsShift : 0);
    shown = screen;
    PostFxQualityApplier::GradePlainly(*GetComponent<ScreenGrade>());
  }

  /// Chooses what is visible. `LateUpdate` would be too early: late handlers can still change the screen.
  void OnPreCull() override {
    Camera& camera = *GetComponent<Camera>();
    if (const Ref<ScreenStateManager> menu = ScreenStateManager::Instance())
      camera.CullingMask = LayersOf(menu->State());
    const float height = std::tan(FieldOfView / 2 * Mathf::Deg2Rad);
    camera.FieldOfView = 2 * Mathf::Rad2Deg * std::atan(height * std::max(1.0f, NarrowestAspect / camera.Aspect()));
  }

 private:
  static bool ShowsContents(ScreenState screen) { return screen == ScreenState::Store && Showroom::IsBesideContents; }

  int LayersOf(ScreenState screen) const {
    constexpr int vehicle = 1 << FloorLayer | 1 << VehicleLayer;
    switch (screen) {
      case ScreenState::Store:  // the vehicle is shown with the selected item of a container
        if (!ShowsContents(screen)) return 0;
        [[fallthrough]];
      case ScreenState::ItemCarousel:
      case ScreenState::ItemTabs:
        return Item->ShownKey.empty() ? vehicle : 1 << FloorLayer | 1 << ItemLayer;
      case ScreenState::Home:
      case ScreenState::VehicleOverview:
        return vehicle;
      default:
        return 0;
    }
  }

  ScreenState shown = ScreenState::Home;
  bool showsContents = false;
};

const std::string FloorShader = Shader::Define({.Name = "ShowroomFloor", .Queue = 2100});

/// Builds the floor from discs on top of each other. The last disc is the vehicle's shadow.
Ref<Mesh> FloorMesh() {
  struct Disc {
    float Radius;  // metres
    Color Middle, Rim;
  };
  constexpr Color outer = Color32(0x15, 0x20, 0x2B), shade = Color32(0x08, 0x0D, 0x12);
  constexpr int corners = 64;
  std::vector<Vector3> places;
  std::vector<Color> colors;
  std::vector<int> triangles;
  for (const Disc& disc : {Disc{4.5f, UiSurface::Line, UiSurface::Line}, Disc{4.46f, outer, outer},
                           Disc{3.6f, UiSurface::Surface, UiSurface::Surface}, Disc{3, shade, UiSurface::Surface}}) {
    const int middle = static_cast<int>(places.size());
    places.push_back(Vector3::Zero);
    colors.push_back(disc.Middle);
    for (int i = 0; i < corners; ++i) {
      places.push_back(Quaternion::Euler(0, 360.0f * i / corners, 0) * Vector3(0, 0, disc.Radius));
      colors.push_back(disc.Rim);
      triangles.insert(triangles.end(), {middle, middle + 1 + i, middle + 1 + (i + 1) % corners});
    }
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(places);
  mesh->SetColors(colors);
  mesh->SetTriangles(triangles);
  return mesh;
}

/// Builds the camera, which looks at the vehicle from the front and from above. The slider moves the camera sideways;
/// its unit is half the distance to the vehicle.
void BuildCamera(GameObject& stand, const Ref<PreviewSlot>& item) {
  constexpr float distance = 15;
  const Vector3 middle(0, 0.9f, 0);
  const Quaternion view = Quaternion::Euler(24, 216, 0);
  stand.GetTransform()->SetLocalPosition(middle - view * Vector3::Forward * distance);
  stand.GetTransform()->SetLocalRotation(view);
  stand.GetTransform()->SetLocalScale(Vector3::One * distance / 2);
  stand.Child("CameraSlider", [&](GameObject& object) {
    const Ref<CursorVisibility> slider = object.AddComponent<CursorVisibility>();
    object.Child("Camera", [&](GameObject& eye) {
      const Ref<Camera> camera = eye.AddComponent<Camera>();
      eye.AddComponent<ScreenGrade>();
      camera->ClearFlags = CameraClear::Color;
      camera->BackgroundColor = UiSurface::Ground;
      camera->CullingMask = 0;  // nothing is visible until `OnPreCull` has chosen the layers
      const Ref<ShowroomCamera> view = eye.AddComponent<ShowroomCamera>();
      view->Item = item;
      view->Slider = slider;
    });
  });
}

/// Builds the room that shows the player's vehicle, or an item in its place.
void BuildShowroom(GameObject& room) {
  Ui::OwnEntity(room);
  room.AddComponent<RendererRegistryHolder>();
  room.AddComponent<RendererRegistry>();
  room.Child("Vehicle")->AddComponent<VehicleModelRoot>();
  const Ref<PreviewSlot> item = room.Child("Item")->AddComponent<PreviewSlot>();
  room.Child("Floor", [](GameObject& floor) {
    floor.AddComponent<MeshFilter>()->SetSharedMesh(FloorMesh());
    floor.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(FloorShader)));
  });
  room.Child("CameraStand", [&](GameObject& stand) { BuildCamera(stand, item); });
}

/// Builds the rooms behind the menu. They need a root of their own, because the menu's root is as large as the screen
/// has pixels. Roots with this name are destroyed with their scene.
void BuildRooms(MenuScene&) {
  GameObject::Create("SceneRoot", [](GameObject& root) {
    root.Child("Showroom", &BuildShowroom);
    root.Child("PreviewStudio", [](GameObject& studio) {
      // Far away, so that its light does not reach the showroom.
      studio.GetTransform()->SetLocalPosition({0, 0, -1000});
      BuildVehiclePreviewStudio(studio);
    });
  });
}
MENU_PART(500, BuildRooms);

}  // namespace
}  // namespace game
