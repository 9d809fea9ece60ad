/*
 * Requests that reach the user become copies of an inactive template popup, and the choice made
 * there goes back to the server as a RequestAnswerEvent. A request that finds no usable slot waits
 * in `pending`, which ReplayPending empties as soon as a slot can show it. The popup's `Open` flag
 * links the steps: closing clears it, so a popup that is removed while still open counts as
 * unanswered and returns to `pending`. Closing by the system therefore has to cover both the
 * waiting list and the visible popups. NoticeTexts and FloatingTextSpawner share the state that
 * decides where the next copy is placed.
 */
#include "account/notices/request_notices.h"

#include <algorithm>

#include "account/notices/level_up_animator.h"
#include "audio/players/sound_prefabs.h"
#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "model/user/current_user.h"
#include "platform/ui/canvas_group.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/back_override.h"
#include "ui/menu/footer_areas.h"
#include "ui/menu/menu_moments.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"
#include "ui/text/color_tags.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {

namespace {

struct UserNode : Node {
  Has<CurrentUserComponent> User;
};
struct SlotNode : Node {
  Has<NoticeTexts> Slot;
};

/// Shows requests of other players as soon as the menu is visible, and sends the answers to the server.
class RequestNoticeSystem : public EntityLookup {
 public:
  struct NoticeNode : Node {
    Has<RequestNotice> Notice;
  };

  RequestNoticeSystem() {
    On<&RequestNoticeSystem::Arrive>();
    On<&RequestNoticeSystem::ReplayPending>();
    On<&RequestNoticeSystem::Answer>();
    On<&RequestNoticeSystem::KeepUnanswered>();
    On<&RequestNoticeSystem::Withdraw>();
    On<&RequestNoticeSystem::CloseAll>();
    On<&RequestNoticeSystem::Forget>();
    On<&RequestNoticeSystem::WriteCaption>();
  }

  // A repeated request replaces the earlier one from the same player and of the same kind. If
  // player 7 sends two party invitations, the first popup closes and the second appears, while a
  // room invitation from player 7 stays. Events without ids are dropped first, because the
  // comparison reads the front id.
  void Arrive(AnyOf<InviteEvent, RoomInviteEvent> invite, UserNode&, All<NodeList<NoticeNode>> shown,
              All<Optional<SlotNode>> slot) {
    const RequestEvent& event = invite;
    if (event.Ids.empty()) return;
    const Request request{event.Ids, event.Name, invite.Is<InviteEvent>()};
    Debug::Log(event.ToText());
    // Has to run before the new request is stored: Close also erases from `pending`, so in the
    // reverse order the request would remove itself.
    Close(shown, [&](const auto& ids, bool isFirstKind) {
      return ids.front() == request.Ids.front() && isFirstKind == request.IsFirstKind;
    });
    slot && slot->Slot->CanShow() ? Show(request, *slot->Slot) : pending.push_back(request);
  }

  void ReplayPending(
      AnyOf<When<HomeScreenShownEvent, Node>, When<RelayEventA, Node>, When<ComponentAddedEvent, SlotNode>>,
      All<SlotNode> slot) {
    // If the slot is not ready, `pending` stays untouched for the next of these events.
    if (!slot->Slot->CanShow()) return;
    // The list is emptied before the first popup is spawned. Each Show opens its popup before the
    // next one is spawned, so waiting requests stack in their order of arrival.
    for (const Request& request : std::exchange(pending, {})) Show(request, *slot->Slot);
  }

  // Runs on the entity of the popup, but the answer is scheduled on the user. The ids go back
  // unchanged, together with the kind, so the answer describes the request in the terms in which
  // it came.
  void Answer(AnyOf<RequestAcceptedEvent, RequestDeclinedEvent> choice, NoticeNode& popup, All<UserNode> user) {
    RequestAnswerEvent answer;
    answer.Ids = popup.Notice->Ids;
    answer.IsFirstKind = popup.Notice->IsFirstKind;
    answer.Accepted = choice.Is<RequestAcceptedEvent>();
    ScheduleEventOnNode(answer, *user);
  }

  void KeepUnanswered(ComponentRemovedEvent&, NoticeNode& popup) {  // the menu is being destroyed
    const RequestNotice& notice = *popup.Notice;
    // An answered, expired or withdrawn popup has already cleared `Open`, although its object
    // exists for some seconds more. Without this check it would be asked again in the next menu.
    if (!notice.Popup->Open) return;
    Debug::Log(FormatText("The request of player {0} waits for the next menu", notice.Ids.front()));
    pending.push_back({notice.Ids, notice.AskerName, notice.IsFirstKind});
  }

  // The kind is ignored, so a party and a room invitation from the same player both close.
  void Withdraw(RequestWithdrawnEvent& event, UserNode&, All<NodeList<NoticeNode>> shown) {
    Close(shown, [&](const auto& ids, bool) { return ids.front() == event.Asker; });
  }

  void CloseAll(PartyJoinedEvent&, UserNode&, All<NodeList<NoticeNode>> shown) {
    Debug::Log("Invitations to other parties are closed");
    Close(shown, [](const auto&, bool isFirstKind) { return isFirstKind; });
  }

  // When the user goes away, nothing may be left for whoever comes next. The closed popups do not
  // return through KeepUnanswered, because they are no longer open.
  void Forget(ComponentRemovedEvent&, UserNode&, All<NodeList<NoticeNode>> shown) {
    Close(shown, [](const auto&, bool) { return true; });
  }

  void WriteCaption(ComponentAddedEvent&, NodeWith<NoticeCaptionComponent>& notice) {
    notice.Entity->RemoveComponentIfPresent<TextComponent>();
    notice.Entity->AddComponentOf<TextComponent>([&](TextComponent& text) { text.Text = notice.Its->Text(); });
  }

 private:
  struct Request {
    std::vector<EntityId> Ids;
    std::string Name;
    bool IsFirstKind;
  };

  // The copy is not answerable by keys, so it shows its buttons. SetText also opens the popup,
  // which the next Spawn relies on when it looks for open ones.
  static void Show(const Request& request, const NoticeTexts& slot) {
    const auto notice = slot.Spawn(slot.RequestTemplate)->GetComponent<RequestNotice>();
    notice->Ids = request.Ids;
    notice->SetText(request.Name, false, request.IsFirstKind);
  }

  /// Closes matching requests without an answer, both visible and waiting ones.
  void Close(const NodeList<NoticeNode>& shown,
             const std::function<bool(const std::vector<EntityId>&, bool isFirstKind)>& matches) {
    std::erase_if(pending, [&](const Request& request) { return matches(request.Ids, request.IsFirstKind); });
    for (NoticeNode& popup : shown) {
      // Close sends no event, in contrast to Decline, so the server gets no answer for these
      // requests.
      if (matches(popup.Notice->Ids, popup.Notice->IsFirstKind)) popup.Notice->Popup->Close();
    }
  }

  std::vector<Request> pending;
};
INSTALL("NoticesInstaller.Install", 500, RequestNoticeSystem);

void BuildRequestNotices(MenuScene& scene) { NoticeTexts::Build(*scene.Popups); }
MENU_PART(800, BuildRequestNotices);

}  // namespace

std::string NoticeCaptionComponent::Text() const {
  try {
    return FormatText(Format, First, Second, IsSet);
  } catch (const Error& error) {
    Debug::LogWarning(error.ToText());
    return Format;
  }
}

// The interval counts from the first popup of a stack, not from the latest. With an interval of
// 20, popups at 100, 110 and 119 seconds get the offsets 0, Step and twice Step, and one at 121
// starts again at 0. A start time of minus infinity forces a new stack.
Ref<GameObject> FloatingTextSpawner::Spawn(const Ref<GameObject>& prefab) {
  if (StackStartTime + Interval < Time::Now()) {
    Offset = 0;
    StackStartTime = Time::Now();
  } else {
    Offset += Step;
  }
  const Ref<GameObject> popup = Instantiate(prefab, GetTransform());
  const Ref<RectTransform> place = popup->GetComponent<RectTransform>();
  place->SetAnchoredPosition(place->AnchoredPosition() + Vector2(0, Offset));
  popup->SetActive(true);
  return popup;
}

// AskerName keeps the name as it came, and the filtered, bold form goes into the caption alone.
// KeepUnanswered stores that name, and it passes through here again when the request is replayed.
void RequestNotice::SetText(std::string_view name, bool answerable, bool isFirstKind) {
  IsFirstKind = isFirstKind;
  AskerName = name;
  Popup->Show(
      FormatText((isFirstKind ? FirstKindText : SecondKindText).Text(), "<b>" + WithoutMarkup(name) + "</b>", "\n"),
      answerable);
}

// TimedQuestionPopup::Show looks for this player on its own object, so it has to be added to the
// question itself.
static void AddSounds(GameObject& question) {
  const Ref<RandomClipPlayer> sounds = question.AddComponent<RandomClipPlayer>();
  for (const char* name : {"Invitation1", "Invitation2"})
    sounds->Clips.push_back(AddSound(question, {name, 1, GameMixers::Get().MenuSounds}));
}

Ref<NoticeTexts> NoticeTexts::Build(GameObject& parent) {
  return Ui::Add<NoticeTexts>(parent, "Requests", [](NoticeTexts& slot) {
    GameObject& object = *slot.GetGameObject();
    Ui::OwnEntity(object);
    slot.Spawner = object.AddComponent<FloatingTextSpawner>();
    slot.Spawner->Step = MenuScene::FooterHeight + Gap::Small;  // height of a question, and a gap
    // Its duration equals the interval of the spawner, so the first question of a stack runs out
    // at about the time when a new stack may start in its place.
    const Ref<TimedQuestionPopup> question = TimedQuestionPopup::Build(object, "Request");
    // A long time, because a question appears only once and the player may be busy.
    question->Duration = slot.Spawner->Interval = 20;
    AddSounds(*question->GetGameObject());
    slot.RequestTemplate = question->GetGameObject();
    slot.RequestTemplate->AddComponent<RequestNotice>()->Popup = question;
    slot.RequestTemplate->AddComponent<TutorialInterruption>();
    slot.JoinTemplate = Ui::Column(object, "Joined", [](GameObject& notice) {
      notice.SetActive(false);
      notice.AddComponent<FadingPopup>()->AddParts();
      // Clicks reach the controls behind the notice.
      notice.GetComponent<CanvasGroup>()->BlocksRaycasts = false;
    });
  });
}

// The template has to stay inactive, since it is just the source for copies; the spawner activates
// the copy.
bool NoticeTexts::CanShow() const {
  return ScreenStateManager::Instance() && RequestTemplate && !RequestTemplate->ActiveSelf();
}

Ref<GameObject> NoticeTexts::Spawn(const Ref<GameObject>& prefab) const {
  if (std::ranges::none_of(Spawner->GetComponentsInChildren<FadingPopup>(), [](auto& popup) { return popup->Open; }))
    Spawner->StackStartTime = -Mathf::Infinity;  // starts a new stack, because no popup is open
  // Reads the start time that may just have been reset, so the search for open popups has to come
  // first.
  const Ref<GameObject> notice = Spawner->Spawn(prefab);
  if (Spawner->Offset > 0 && !BackOverride::IsTaken()) {  // an open window has its own controls at that place
    const auto place = notice->GetComponent<RectTransform>();
    place->SetAnchoredPosition(place->AnchoredPosition() + FooterAreas::ToNextQuestions);
  }
  return notice;
}

REGISTER(NoticeCaptionComponent);
REGISTER(InviteEvent);
REGISTER(RoomInviteEvent);
REGISTER(RequestWithdrawnEvent);
REGISTER(PartyJoinedEvent);
REGISTER(RequestAnswerEvent);
REGISTER(InvitationAnsweredEvent);

}  // namespace game
