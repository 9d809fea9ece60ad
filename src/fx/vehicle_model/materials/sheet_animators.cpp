/*
 * Animates effect textures by moving their offsets. SheetAnimator and TwoSheetAnimator set a tile
 * scale and then step through a grid of frames in a coroutine, which waits 1 / FramesPerSecond
 * between steps. TextureStepScroller shifts textures in Update instead, pauses after a step and
 * tells its entity when the next one begins. TextureStepScrollerSystem hands it the material,
 * without which it moves nothing, and enables or disables it with the vehicle's state.
 */
#include "fx/vehicle_model/materials/sheet_animators.h"

#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/hub/hub_fades.h"
#include "model/vehicle/model_parts.h"

namespace game {

REGISTER(TextureStepScroller);

Vector2 TextureSheet::FrameOffset(int frame, int rows, int columns) {
  float row = static_cast<float>(frame / columns);
  return {static_cast<float>(frame) / static_cast<float>(columns) - row, 1 - row / static_cast<float>(rows)};
}

void SheetAnimator::Start() {
  target = EffectMaterialOf(*this);
  Initialize();
  Initialized = true;
  Play();
}
void SheetAnimator::OnEnable() {
  // Before Start there is no target yet, so the first enabling is left to Start.
  if (!Initialized) return;
  Initialize();
  Play();
}
void SheetAnimator::OnDisable() {
  // A coroutine that is stopped from outside does not reach its own reset of StepRoutineRunning.
  // Without the reset here, Play would not start another.
  Playing = StepRoutineRunning = false;
  StopAllCoroutines();
}
void SheetAnimator::Play() {
  Playing = true;
  // After Stop and a quick Play the waiting routine simply goes on; a second one would double the
  // speed.
  if (!StepRoutineRunning) StartCoroutine(Steps());
}
void SheetAnimator::SetMaterial(const Ref<Material>& material) {
  target = material;
  Initialize();
}

void SheetAnimator::Initialize() {
  // Without a random start, the first forward step then shows frame Columns, the start of row 1:
  // offset (0, 0.75) in a 4 x 4 sheet.
  CurrentFrame = Columns - 1;
  PlayedFrames = 0;
  FrameCount = Columns * Rows;
  if (FrameCount <= 0) return;
  StartFrame = RandomStart ? Random::Range(0, FrameCount) : StartFrame % FrameCount;
  Vector2 scale = TileSizeOverride.SqrMagnitude() < 1e-10f ? TextureSheet::FrameSize(Rows, Columns) : TileSizeOverride;
  if (Materials.empty() && target) Place(target, TextureSheet::FrameOffset(CurrentFrame, Rows, Columns), &scale);
  for (const Ref<Material>& material : Materials) Place(material, Vector2::Zero, &scale);
}

Routine SheetAnimator::Steps() {
  StepRoutineRunning = true;
  // Initialize resets PlayedFrames, but Play does not, so Play alone does not repeat a sheet that
  // has run through without Loop.
  while (Playing && FrameCount > 0 && (Loop || PlayedFrames < FrameCount)) {
    Step();
    co_await Seconds(1 / FramesPerSecond);
  }
  StepRoutineRunning = false;
}
void SheetAnimator::Step() {
  ++PlayedFrames;
  CurrentFrame += Reverse ? -1 : 1;
  if (CurrentFrame == FrameCount) CurrentFrame = 0;
  if (Materials.empty() && target) {
    // The sum can pass the last frame: 10 + 9 = 19 in a 4 x 4 sheet gives (0.75, 0). Frame 3 has
    // (0.75, 1), which looks the same if the texture repeats.
    int frame = RandomStart ? StartFrame + CurrentFrame : CurrentFrame;
    Place(target, TextureSheet::FrameOffset(frame, Rows, Columns));
  }
  int ahead = 0;
  for (const Ref<Material>& material : Materials) {
    // With StartFrame 2 the listed materials run 2, 4, 6 frames ahead of CurrentFrame, wrapped at
    // the frame count.
    ahead += StartFrame;
    Place(material, TextureSheet::FrameOffset((ahead + CurrentFrame) % FrameCount, Rows, Columns));
  }
}

void SheetAnimator::Place(const Ref<Material>& material, const Vector2& offset, const Vector2* scale) const {
  for (int texture = 0; texture < 4; ++texture) {
    if (!IsAnimated(texture)) continue;
    if (scale) material->SetTextureScale(TextureSheet::Textures[texture], *scale);
    material->SetTextureOffset(TextureSheet::Textures[texture], offset);
  }
}
bool SheetAnimator::IsAnimated(int texture) const {
  return std::array{true, AnimateSecondTexture, AnimateThirdTexture, AnimateFourthTexture}[texture];
}

void TwoSheetAnimator::OnEnable() {
  Playing = true;
  StartCoroutine(Steps());
}
void TwoSheetAnimator::SetupSheet(int rows, int columns) {
  CurrentFrame += columns - 1;
  FrameCount = rows * columns;
  Ref<Material> material = GetComponent<Renderer>()->Material();
  Vector2 scale = TextureSheet::FrameSize(rows, columns);
  material->SetTextureScale(TextureSheet::Textures[0], scale);
  if (AnimateSecondTexture) material->SetTextureScale(TextureSheet::Textures[1], scale);
}
Routine TwoSheetAnimator::Steps() {
  while (Playing && PlayedFrames != FrameCount) {
    ++PlayedFrames;
    if (++CurrentFrame == FrameCount) CurrentFrame = 0;
    Ref<Renderer> renderer = GetComponent<Renderer>();
    Vector2 offset = OnSecondSheet ? TextureSheet::FrameOffset(CurrentFrame, SecondRows, SecondColumns)
                                   : TextureSheet::FrameOffset(CurrentFrame, Rows, Columns);
    renderer->Material()->SetTextureOffset(TextureSheet::Textures[0], offset);
    if (AnimateSecondTexture) renderer->Material()->SetTextureOffset(TextureSheet::Textures[1], offset);
    if (PlayedFrames == FrameCount) {
      OnSecondSheet = true;
      // The material must be replaced first, because SetupSheet scales the one that the renderer
      // has at that moment.
      renderer->SetMaterial(SecondMaterial);
      SetupSheet(SecondRows, SecondColumns);
    }
    co_await Seconds(1 / FramesPerSecond);
  }
}

void TextureStepScroller::Setup(const Ref<Renderer>& renderer, IEntity& target) {
  // Cleared first, so that Update does nothing if the lookup below throws.
  ScrollMaterial = {};
  Target = target.Share();
  ScrollMaterial = At(renderer->Materials(), MaterialIndex);
  Offset = 0;
  StepSize = 1 / StepsPerCycle;
}
void TextureStepScroller::RestartSteps() {
  SendPending = true;
  Travelled = 0;
}
void TextureStepScroller::SendStepEvent() {
  TextureStepEvent event;
  Target->ScheduleEvent(event);
}

void TextureStepScroller::Update() {
  if (!ScrollMaterial) return;
  float seconds = Time::DeltaTime();
  if (PauseLeft > 0) {
    PauseLeft -= seconds;
    return;
  }
  if (std::exchange(SendPending, false)) SendStepEvent();
  Travelled += seconds * Speed;
  Offset = Mathf::Repeat(Offset + seconds * Speed, 1);
  for (const std::string& texture : TextureNames) ScrollMaterial->SetTextureOffset(texture, {Offset, 0});
  // A step ends on a whole frame, and the excess is dropped from Travelled. At speed 1 and 36
  // steps per cycle a step is about 0.028; with frames of 0.02 s it ends at 0.04. The absolute
  // value makes negative speeds work too.
  if (std::fabs(Travelled) < StepSize) return;
  PauseLeft = PauseTime;
  RestartSteps();
}

namespace {

/// Scrolls the textures of vehicles while they can drive.
class TextureStepScrollerSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<TextureStepScroller> Scroller;
    Has<RendererComponent> Part;
  };
  struct DrivenNode : Node {
    Has<TextureStepScroller> Scroller;
    Has<ControlEnabledComponent> Drives;
  };
  struct WreckNode : Node {
    Has<TextureStepScroller> Scroller;
    Has<DestroyedComponent> IsDestroyed;
  };
  TextureStepScrollerSystem() {
    On<&TextureStepScrollerSystem::SetUp>();
    On<&TextureStepScrollerSystem::SwitchOn>();
    On<&TextureStepScrollerSystem::SwitchOff>();
    On<&TextureStepScrollerSystem::SwitchOffWreck>();
  }
  void SetUp(ComponentAddedEvent&, NewNode& node) {
    // Checked here because Setup throws on an index past the end. Without Setup, ScrollMaterial
    // stays null and Update returns at once.
    const bool hasMaterial = node.Scroller->MaterialIndex < std::ssize(node.Part->Renderer->Materials());
    if (hasMaterial) return node.Scroller->Setup(node.Part->Renderer, *node.Entity);
    Logger->Format(LogLevel::Warn, "The texture of {0} does not scroll: there is no material {1}", *node.Entity,
                   node.Scroller->MaterialIndex);
  }
  void SwitchOn(ComponentAddedEvent&, DrivenNode& node) { node.Scroller->StartScrolling(); }
  void SwitchOff(ComponentRemovedEvent&, DrivenNode& node) { node.Scroller->StopScrolling(); }
  void SwitchOffWreck(ComponentAddedEvent&, WreckNode& node) { node.Scroller->StopScrolling(); }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, TextureStepScrollerSystem);

}  // namespace game
