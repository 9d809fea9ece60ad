/*
 * Small, mostly independent behaviours and helpers for the menus, from delayed input events to
 * counters, sounds and scaling. The parts that talk to the entity world send an event to an entity
 * they were given beforehand, so binding comes before any user input. The launcher parts depend on
 * each other: a copy of a prefab is kept inactive with its arguments, and activating it lets the
 * engine start the component that delivers them. The other types share no state and can be changed
 * one at a time.
 */
#include "menus/players/menu_behaviours.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "framework/entity.h"
#include "framework/extras/debug_text.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/machine/application.h"
#include "platform/machine/screen.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_data.h"
#include "platform/ui/input_field.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "services/loop/game_time.h"
#include "ui/animation/clips.h"
#include "ui/cards/entity_bound_view.h"
#include "ui/gauges/fill_bar.h"
#include "ui/gauges/moving_bars.h"
#include "ui/input/drag_and_drop.h"

namespace game {

// Binding again replaces the target and drops a wait that is still running, so the new entity gets
// no event for text typed before. Removing each listener before adding it keeps repeated calls
// from registering it twice.
void DelayedTextEvent::Bind(IEntity& entity) {
  startTime.reset();
  target = entity.Share();
  auto field = GetComponent<InputField>();
  if (!field) return;
  field->OnValueChanged.RemoveListener(this, &DelayedTextEvent::StartTimer);
  field->OnValueChanged.AddListener(this, &DelayedTextEvent::StartTimer);
  if (!GetComponent<MeshInputField>()) return;
  field->OnSubmit.RemoveListener(this, &DelayedTextEvent::StartTimer);
  field->OnSubmit.AddListener(this, &DelayedTextEvent::StartTimer);
}

// Each change restarts the wait. With a Delay of 0.5, changes at 10.0 and 10.3 give one event, in
// the first Update later than 10.8.
void DelayedTextEvent::StartTimer() { startTime = Clock->Time(); }

void DelayedTextEvent::Update() {
  if (!startTime || !(Clock->Time() - *startTime > Delay)) return;
  // Cleared before sending, so one pause gives one event, and a timer started by a handler of the
  // event is not lost.
  startTime.reset();
  EngineAccess::SendEventToBoundEntity<TextSettledEvent>(target);
}

// Extra is not activated here, although Hide turns it off. Unlike Hide, this needs all the objects
// it touches to be set.
void KeyActionPanel::Show() {
  Root->SetActive(true);
  FadeObject->GetComponent<CanvasGroup>()->Alpha = 1;
  PartA->SetActive(ShowPartA);
  PartB->SetActive(ShowPartB);
}

void KeyActionPanel::Hide() {
  for (const auto& object : {Root, PartA, PartB, Extra}) {
    if (object) object->SetActive(false);
  }
}

// The current event can be null, and a key press without a Target is ignored.
void KeyActionPanel::OnGUI() {
  const GuiEvent* event = GuiEvent::Current();
  if (!Target || !event || event->Type != EventType::KeyDown) return;
  if (Input->IsActionTriggered(InputActionNames::Overlay)) EngineAccess::SendEventToBoundEntity<PanelKeyEvent>(Target);
}

// The assignment inside the call stores the number and shows it in one step, so field and text
// stay equal.
void DualCounterWidget::SetCountA(std::int32_t count) { TextA->SetContent(platform::ToText(CountA = count)); }
void DualCounterWidget::SetCountB(std::int32_t count) { TextB->SetContent(platform::ToText(CountB = count)); }

void DualCounterWidget::Reset() {
  SetCountA(0);
  SetCountB(0);
}

float DualCounterWidget::Fill() const { return Bar->Fill(); }
void DualCounterWidget::SetFill(float value) { Bar->SetFill(value); }
// Drives the same animator parameter as ApplyFlags, so the later of the two calls decides what is
// shown.
void DualCounterWidget::SetState(bool flag) { SetBool(FirstFlag, State = flag); }

void DualCounterWidget::ApplyFlags() {
  SetBool(FirstFlag, FlagA);
  SetBool(SecondFlag, FlagA);
  SetBool(ThirdFlag, FlagB);
}

void DualCounterWidget::SetBool(std::string_view name, bool flag) {
  TextB->GetComponent<Animator>()->SetBool(name, flag);
}
void DualCounterWidget::PlayTrigger() { TriggerAnimator->SetTrigger(Trigger); }

void ArgumentBuilder::Start() {
  auto receiver = GetComponent<ArgumentReceiver>();
  receiver->Launched.Invoke(receiver->Arguments);
}

PerRun<Ref<GameObject>> PrefabLauncher::Prefab;

// Activating the copy lets its ArgumentBuilder start. The engine starts a component once, so
// showing the same copy again does not deliver the arguments a second time.
Ref<GameObject> PrefabLauncher::Show() const {
  instance->SetActive(true);
  return instance;
}

Ref<GameObject> PrefabLauncher::Create(std::vector<Boxed> arguments) {
  auto copy = Object::Instantiate(*Prefab);
  // Deactivated before Attach adds the ArgumentBuilder, so that Start waits for Show. The search
  // below must include inactive objects for the same reason.
  copy->SetActive(false);
  Attach(*copy->GetComponentInChildren<ArgumentReceiver>(true), std::move(arguments));
  return copy;
}

void PrefabLauncher::Attach(ArgumentReceiver& receiver, std::vector<Boxed> arguments) {
  receiver.Arguments = std::move(arguments);
  receiver.GetGameObject()->AddComponent<ArgumentBuilder>();
}

// The reveal is taken by value because the routine goes on after its caller has returned. Step
// must not be 0, and StartFractions needs an entry for each bar from startIndex on.
Routine SegmentRevealRoutine(SegmentReveal reveal, int startIndex) {
  co_await Seconds(reveal.Delay);
  for (int index = startIndex; index < std::ssize(reveal.Bars); ++index) {
    // Counts the steps left for this bar, and the clamp cuts them to a full or empty bar. A Total
    // of 250 with a Step of 100 gives 2.5, 1.5, 0.5 and -0.5, so the bars end at 1, 1, 0.5 and 0.
    const float fraction = static_cast<float>(reveal.Total - index * reveal.Step) / static_cast<float>(reveal.Step);
    At(reveal.Bars, index)->AnimateTo(At(reveal.StartFractions, index), Mathf::Clamp01(fraction));
    co_await Seconds(reveal.Delay);
  }
}

void CanvasHeightScaler::Update() {
  auto canvas = GetComponentInParent<Canvas>();
  if (!canvas) return;
  const float height = canvas->GetComponent<RectTransform>()->Rect().Height,
              reference = static_cast<float>(ReferenceHeight);
  // The casts keep the screen ratio from being an integer division. A 1024 by 768 screen has 1.33,
  // less than the default 1.78, and is narrow. At a canvas height of 1440 the scale is then 1080 /
  // 1440 = 0.75, on a wide screen 1440 / 1080 = 1.33.
  const bool isNarrow =
      DesignWidth / DesignHeight > static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
  GetTransform()->SetLocalScale(Vector3::One * (isNarrow ? reference / height : height / reference));
}

// The same source can be drawn twice in a row and then starts over. Sources needs at least one
// entry.
void RandomSound::Play() {
  if (current) current->Stop();
  current = At(Sources, Random::Range(0, static_cast<int>(Sources.size())));
  current->Play();
}

void FrameworkReportKey::Update() {
  if (!Input::GetKeyUp(Key)) return;
  Application::WriteLine("Report of the framework:");
  Application::WriteLine(EntityDump::Describe(true));
  Application::WriteLine("End of the report");
}

// Keeps Value in step with Angle: 0 degrees gives -1, 90 gives about 0 and 180 gives 1. Writing
// Angle directly would leave Value behind.
void AngleValue::SetAngle(float degrees) {
  Angle = degrees;
  Value = -std::cos(degrees * Mathf::Deg2Rad);
}

// An empty item, or a drop on the slot it came from, changes nothing.
void DragSwap::SwapIfDifferent(const Ref<DropSlot>& origin, const Ref<DropSlot>& target, const Ref<DragItem>& item) {
  if (item && origin != target) target->PlaceSwapping(origin, item);
}

void ViewBinder::BindAll(IEntity& entity) const {
  for (const auto& view : Views) view->SetEntity(entity.Share());
}

}  // namespace game
