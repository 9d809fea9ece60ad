/*
 * Shows an invitation from another player as a panel in the footer, counts down its seconds and
 * sends the answer. `Show` fills the panel and puts a `CountdownShownMarker` on the source; `Tick`
 * and `Answer` need that marker, and `Hide` removes it. Declining and running out of time send the
 * same `CountdownExpiredEvent`. To show a pending invitation again, the marker has to go before a
 * new request, which `RequestAgain` takes care of.
 */
#include "menus/players/countdown_marker.h"

#include "framework/entities/entity_checks.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/entity_marker_view.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/lists/entity_marks.h"
#include "ui/menu/footer_areas.h"
#include "ui/menu/menu_scene.h"
#include "ui/tutorial/tutorial_overlay.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {

REGISTER(CountdownSourceComponent);
REGISTER(CountdownAltComponent);
REGISTER(CountdownExpiredEvent);
REGISTER(CountdownAcceptedEvent);

namespace {

class CountdownMarkerSystem : public EntityLookup {
 public:
  using CountdownSourceNode = NodeWith<CountdownSourceComponent>;
  using CountdownViewNode = NodeWith<CountdownTextComponent>;
  struct ShownNode : CountdownSourceNode {
    Has<CountdownShownMarker> IsShown;
  };

  CountdownMarkerSystem() {
    On<&CountdownMarkerSystem::Show>();
    On<&CountdownMarkerSystem::Tick>();
    On<&CountdownMarkerSystem::Hide>();
    On<&CountdownMarkerSystem::Refresh>();
    On<&CountdownMarkerSystem::Rerequest>();
    On<&CountdownMarkerSystem::Restart>();
    On<&CountdownMarkerSystem::Answer>();
    On<&CountdownMarkerSystem::StartTutorialStep>();
  }

  void Show(AnyOf<ComponentAddedEvent, CountdownRequestEvent>, CountdownSourceNode& source, TheMenu menu) {
    const CountdownSourceComponent& countdown = *source.Its;
    // The text needs the other player's name, which is read from that entity further down, so the
    // entity must exist with a `NameTextComponent`.
    if (!EntityChecks::HasAll<NameTextComponent>(countdown.OtherEntityId)) {
      return Logger->Format(LogLevel::Error, "Unknown player {0}: the invitation of {1} is not shown",
                            countdown.OtherEntityId, source);
    }
    // `IsMarked` prevents a second start for an invitation that is already shown. One that is held
    // back by `ProgressStartedMarker` comes again through `Restart` when that marker is removed;
    // one held back by the tutorial needs another request, such as the one from `Refresh`.
    if (TutorialOverlay::IsActive() || IsMarked(source) || source.Entity->HasComponentOf<ProgressStartedMarker>())
      return;
    auto text = menu->Find<CountdownTextComponent>();
    auto view = text->GetComponent<EntityMarkerView>();
    view->Show(source.Entity->Share());
    view->GetComponent<Animator>()->SetBool(ShownFlag, true);
    const std::string& name = PartOf<NameTextComponent>(GetEntityById(countdown.OtherEntityId)).Text;
    // Fills in the name and the number but leaves `[seconds]` in place, so that `Tick` can fill
    // the same text again for every new second. `int{}` passes the byte as a number rather than as
    // a character type.
    text->Text = FormatText(text->Template.Text(), name, int{countdown.Value});
    // The panel is reused, so the state of the previous countdown has to be reset. A leftover
    // `HasExpired` would make `Tick` return at once, and the new invitation would never expire.
    text->HasExpired = false;
    text->LastSeconds.reset();
    view->SetTextOrHide(FillSeconds(text->Text, SecondsLeft(countdown)));
    source.Entity->AddComponentOf<CountdownShownMarker>();
  }

  // Runs every frame but writes the label only when the whole second has changed.
  void Tick(FrameEvent&, CountdownViewNode& marker, All<ShownNode> source) {
    CountdownTextComponent& text = *marker.Its;
    const std::int32_t seconds = SecondsLeft(*source->Its);
    if (text.HasExpired || seconds == text.LastSeconds) return;
    text.LastSeconds = seconds;
    auto view = text.GetComponent<EntityMarkerView>();
    view->SetTextOrHide(FillSeconds(text.Text, seconds));
    if (seconds > 0) return;
    // The source keeps its `CountdownShownMarker` here, so `Tick` can run again while the panel
    // fades out. This flag makes sure that the expiry is sent once.
    text.HasExpired = true;
    view->Hide();
    ScheduleEventOfTypeOnNode<CountdownExpiredEvent>(*source);
  }

  // After a click the view has already hidden itself, and hiding it again changes nothing.
  // Removing the marker matters in either case, because `IsMarked` would otherwise stop `Show` for
  // the next invitation.
  void Hide(AnyOf<CountdownClosedEvent, ComponentRemovedEvent>, CountdownSourceNode& source,
            All<Optional<CountdownViewNode>> marker) {
    if (marker) marker->Its->GetComponent<EntityMarkerView>()->Hide();  // null once an expired invitation has faded out
    source.Entity->RemoveComponentIfPresent<CountdownShownMarker>();
  }

  /// Shows an unanswered invitation again when a menu opens, for example after a battle.
  void Refresh(ComponentAddedEvent&, MenuEntity&, All<CountdownSourceNode> source) {
    // The delay applies twice, here and in `RequestAgain`, so `Show` runs about 0.1 after the menu
    // has opened, not 0.05.
    NewEventOfType<CountdownMarkerRefreshEvent>().AttachNode(*source).ScheduleDelayed(Delay);
  }
  void Rerequest(CountdownMarkerRefreshEvent&, CountdownSourceNode& source) { RequestAgain(source); }
  void Restart(ComponentRemovedEvent&, NodeWith<ProgressStartedMarker>&, Self<CountdownSourceNode> source) {
    RequestAgain(*source);
  }

  // The closing event follows both answers, so that `Hide` removes the marker whichever button was
  // clicked.
  void Answer(AnyOf<MarkerPrimaryActionEvent, MarkerSecondaryActionEvent> click, CountdownViewNode&,
              All<ShownNode> source) {
    click.Is<MarkerPrimaryActionEvent>() ? ScheduleEventOfTypeOnNode<CountdownAcceptedEvent>(*source)
                                         : ScheduleEventOfTypeOnNode<CountdownExpiredEvent>(*source);
    ScheduleEventOfTypeOnNode<CountdownClosedEvent>(*source);
  }
  void StartTutorialStep(ComponentAddedEvent&, CountdownViewNode&, Self<NodeWith<TutorialStepTrigger>> trigger) {
    if (trigger->Its->IsAutomatic()) trigger->Its->Activate();
  }

 private:
  static constexpr float Delay = 0.05f;

  // `Show` ignores a source that still has the marker, so it is removed before the request. A
  // `CountdownAltComponent` stays and still suppresses the panel.
  void RequestAgain(const Node& source) {
    source.Entity->RemoveComponentIfPresent<CountdownShownMarker>();
    NewEventOfType<CountdownRequestEvent>().AttachNode(source).ScheduleDelayed(Delay);
  }
  static bool IsMarked(const Node& source) {
    return source.Entity->HasComponentOf<CountdownShownMarker>() ||
           source.Entity->HasComponentOf<CountdownAltComponent>();
  }
  // Drops the fraction: 4.7 left gives 4, and 0.9 gives 0. The invitation therefore expires in
  // `Tick` up to one second before `EndTime`.
  static std::int32_t SecondsLeft(const CountdownSourceComponent& countdown) {
    return TruncToInt32(countdown.EndTime - GameTime::Now());
  }
  static std::string FillSeconds(std::string_view text, std::int32_t seconds) {
    return ReplaceAll(text, CountdownTextComponent::Placeholder, ToText(seconds));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CountdownMarkerSystem);

void AddCountdownMarker(MenuScene& scene) { BuildCountdownMarker(*scene.Popups); }
MENU_PART(880, AddCountdownMarker);  // in front of all windows, because the invitation expires

}  // namespace

void BuildCountdownMarker(GameObject& parent) {
  Ui::Hidden(parent, "Invitation", [](GameObject& object) {
    Controller clips;
    // `ShownFlag` drives the fade. When it is cleared, `Closing` lowers the alpha to 0 and then
    // deactivates the object, which is why `EntityMarkerView::Hide` only has to clear the flag.
    clips.State("Hidden");
    clips.State("Open", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
    clips.State("Closing", 0.2f).Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
    FooterAreas().Question.Place(object);  // no window covers the footer
    Ui::OwnEntity(object);
    UiSurface::Window(object);
    UiSurface::Frame(object, UiSurface::Main);
    constexpr int inside = static_cast<int>(Gap::Inside), above = static_cast<int>(Gap::Small);
    const auto line = object.AddComponent<HorizontalLayoutGroup>();
    line->SetPadding({inside, inside, above, above});
    line->SetSpacing(Gap::Small);
    line->SetChildForceExpandWidth(false);
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>()->Controller = clips;
    object.AddComponent<CountdownTextComponent>()->Template = {"panelsInvitation"};
    auto view = object.AddComponent<EntityMarkerView>();
    view->LabelB = Ui::Label(object, "Text");
    // The text contains another player's name, so tags in it must appear as plain characters and
    // not change the look.
    view->LabelB->SetRichText(false);
    BoxLayout::TakeRest(*view->LabelB->GetGameObject());
    view->PrimaryButton = ButtonLook::IconOnly(Ui::AddButton(object, "Accept", "friendsAccept"), "check");
    view->SecondaryButton = ButtonLook::IconOnly(Ui::AddButton(object, "Decline", "friendsDecline"), "close");
    // The buttons keep a fixed width, and the label takes what is left of the row.
    for (const auto& answer : {view->PrimaryButton, view->SecondaryButton})
      BoxLayout::KeepWidth(*answer->GetGameObject(), 56);
  });
}

}  // namespace game
