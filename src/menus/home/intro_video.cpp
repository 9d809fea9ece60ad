#include "menus/home/intro_video.h"

#include "audio/mixing/game_mixers.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/audio/video_player.h"
#include "platform/machine/input.h"
#include "platform/machine/preferences.h"
#include "platform/ui/canvas_group.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/screen_events.h"

namespace game {

Ref<IntroVideoPanel> IntroVideoPanel::Build(GameObject& parent) {
  return Ui::Add<IntroVideoPanel>(parent, "Intro", [](IntroVideoPanel& panel) {
    GameObject& object = *panel.GetGameObject();
    Ui::OwnEntity(object);
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    object.AddComponent<IntroVideoPreparer>();
    panel.Player = Ui::Add<VideoPlayer>(object, "Film");
    panel.Player->PlayOnAwake = false;
    panel.Player->GetGameObject()->AddComponent<AudioSource>()->OutputAudioMixerGroup = GameMixers::Get().Music;
    Ui::Label(object, "Hint", "navSkipFilm")->GetGameObject()->SetActive(false);
    Controller& clips = object.AddComponent<Animator>()->Controller;
    clips.State("Hidden");
    clips.State("Finishing", 0.5f)
        .On(FinishTrigger)
        .Write(&CanvasGroup::Alpha, 1, 0)
        .AtEnd(&IntroVideoPanel::DestroySelf);
    clips.State("Playing", 0.5f).On(AppearTrigger).Write(&CanvasGroup::Alpha, 0, 1);
    clips.Layer("Hint");
    clips.State("NoHint");
    clips.State("Hint").On(HintTrigger).Write([](GameObject& root, float) {
      root.GetTransform()->Find("Hint")->GetGameObject()->SetActive(true);
    });
  });
}

void IntroVideoPanel::SetClip(const Ref<Object>& clip) { Player->Clip = clip ? &Cast<VideoClip>(*clip) : nullptr; }

void IntroVideoPanel::Play() {
  animator = GetComponent<Animator>();
  animator->SetTrigger(AppearTrigger);
  Player->SetTargetAudioSource(0, Player->GetComponent<AudioSource>());
  Player->LoopPointReached.AddListener(this, &IntroVideoPanel::OnFinished);
  if (Player->IsPrepared()) {
    Player->Play();
  } else {
    Player->PrepareCompleted.AddListener(Player, &VideoPlayer::Play);
  }
}

void IntroVideoPanel::OnFinished() { animator->SetTrigger(FinishTrigger); }

void IntroVideoPanel::OnGUI() {
  if (!Player || !Player->IsPlaying()) return;
  const GuiEvent& input = *GuiEvent::Current();
  if (input.Type != EventType::KeyDown && input.Type != EventType::MouseDown) return;
  if (HintShown && input.Type == EventType::KeyDown && input.KeyCode == KeyCode::Space) return OnFinished();
  animator->SetTrigger(HintTrigger);
  HintShown = true;
}

void IntroVideoPreparer::Awake() { GetComponentInChildren<VideoPlayer>(true)->Prepare(); }

namespace {

class IntroVideoSystem : public EntityLookup {
 public:
  struct IntroNode : NodeWith<IntroVideoPanel> {
    Lacks<IntroPlayingMarker> Waiting;
  };

  IntroVideoSystem() { On<&IntroVideoSystem::PlayOnce>(); }

  void PlayOnce(HomeScreenShownEvent&, Node&, All<IntroNode> intro) {
    IntroVideoPanel& panel = *intro->Its;
    if (PlayerPrefs::GetInt(IntroVideoPanel::SeenKey, 0) != 0) return panel.DestroySelf();
    intro->Entity->AddComponentOf<IntroPlayingMarker>();
    PlayerPrefs::SetInt(IntroVideoPanel::SeenKey, 1);
    panel.Play();
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, IntroVideoSystem);

}  // namespace

}  // namespace game
