/*
 * Plays a film of still pictures over the menu when the home screen is shown, or destroys the
 * panel if SeenKey is already set. IntroFilm loads the pictures and hands the panel a clip once
 * all have arrived, while IntroVideoSystem starts the panel on HomeScreenShownEvent; neither waits
 * for the other. Triggers on the Animator drive what is visible. The end of the film, a skip with
 * Space and the timeout all meet in OnFinished, whose fade ends in DestroySelf.
 */
#include "menus/home/intro_video.h"

#include <algorithm>

#include "audio/mixing/game_mixers.h"
#include "content/assets/asset_request.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/audio/video_player.h"
#include "platform/graphics/texture.h"
#include "platform/machine/input.h"
#include "platform/machine/preferences.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {

namespace {

/// Shows the current picture of a film.
class FilmPicture : public Behaviour {
 public:
  Ref<VideoPlayer> Player;
  FIELDS(Behaviour, Player)

  void Update() override {
    const auto image = GetComponent<RawImage>();
    const Ref<Texture> picture = Player->Picture();
    // With no picture the image is off, so the black background of the panel shows instead.
    image->SetEnabled(picture != nullptr);
    if (picture && image->Texture() != picture) image->SetTexture(picture);
  }
};

/// Loads the pictures of the intro film, and gives the film to the panel.
class IntroFilm : public Behaviour {
 public:
  static constexpr int PictureCount = 9;
  // Nine pictures of 1.2 seconds each make a clip of 10.8 seconds.
  static constexpr float PictureTime = 1.2f;  // seconds

  void Start() override {
    if (PlayerPrefs::GetInt(IntroVideoPanel::SeenKey, 0) != 0) return;
    for (int i = 1; i <= PictureCount; ++i) {
      const auto picture = std::make_shared<AssetReference>(FormatText("Films/Intro{0}", i));
      // Holds a Ref instead of a bare pointer, because a load can end after the panel has been
      // destroyed; the test then skips the call.
      picture->OnLoaded = [film = Ref<IntroFilm>(this)](const Ref<Object>&) {
        if (film) film->ShowWhenComplete();
      };
      pictures.push_back(picture);
    }
    // Loading starts only when the list is complete. A picture that loaded at once would otherwise
    // pass the check in ShowWhenComplete against a partial list and give a film that is too short.
    for (const auto& picture : pictures) AssetReference::Load(picture);
  }

 private:
  void ShowWhenComplete() {
    // Runs after each loaded picture, and gets past this line only when none is missing. If one
    // never arrives, the panel gets no clip.
    if (!std::ranges::all_of(pictures, [](const auto& picture) { return picture->Asset() != nullptr; })) return;
    const Ref<VideoClip> clip = New<VideoClip>("Intro", 1280, 720, PictureTime * PictureCount);
    // Follows the order of the list, so the pictures play by number even if they arrived in
    // another order.
    for (const auto& picture : pictures) clip->Pictures.push_back(Cast<Texture>(*picture->Asset()));
    GetComponent<IntroVideoPanel>()->SetClip(clip);
  }

  std::vector<std::shared_ptr<AssetReference>> pictures;
};

void AddIntro(MenuScene& scene) { IntroVideoPanel::Build(*scene.Cover)->GetGameObject()->AddComponent<IntroFilm>(); }
MENU_PART(905, AddIntro);  // in front of everything

}  // namespace

Ref<IntroVideoPanel> IntroVideoPanel::Build(GameObject& parent) {
  return Ui::Add<IntroVideoPanel>(parent, "Intro", [](IntroVideoPanel& panel) {
    GameObject& object = *panel.GetGameObject();
    Ui::OwnEntity(object);
    const auto group = object.AddComponent<CanvasGroup>();
    // Until Play runs, the panel is transparent and lets clicks through, so the menu stays usable.
    group->Alpha = 0;
    group->BlocksRaycasts = false;  // until the film plays
    object.AddComponent<Image>()->SetColor(Color::Black);
    object.AddComponent<IntroVideoPreparer>();
    panel.Player = Ui::Add<VideoPlayer>(object, "Film");
    panel.Player->PlayOnAwake = false;
    panel.Player->GetGameObject()->AddComponent<AudioSource>()->OutputAudioMixerGroup = GameMixers::Get().Music;
    Ui::Add<FilmPicture>(object, "Picture", [&](FilmPicture& picture) {
      picture.Player = panel.Player;
      picture.GetGameObject()->AddComponent<RawImage>()->SetEnabled(false);
    });
    Ui::Hidden(object, "Hint", [](GameObject& hint) {
      UiSurface::Page(hint);
      Ui::Label(hint, "Text", "navSkipFilm")->SetAlignment(TextAnchor::MiddleCenter);
      Ui::Place(hint, {0.5f, 0}, {0, 64}, {480, 48});
    });
    Controller& clips = object.AddComponent<Animator>()->Controller;
    clips.State("Hidden");
    // Fades from 1 to 0 within half a second, and only then destroys the panel.
    clips.State("Finishing", 0.5f)
        .On(FinishTrigger)
        .Write(&CanvasGroup::Alpha, 1, 0)
        .AtEnd(&IntroVideoPanel::DestroySelf);
    // Covers the menu at once, because the menu does not react to clicks during the film.
    clips.State("Playing").On(AppearTrigger).Write(&CanvasGroup::Alpha, 1, 1);
    // The hint has a layer of its own, so that showing it does not end the Playing state.
    clips.Layer("Hint");
    clips.State("NoHint");
    clips.State("Hint").On(HintTrigger).Write([](GameObject& root, float) {
      root.GetTransform()->Find("Hint")->GetGameObject()->SetActive(true);
    });
  });
}

void IntroVideoPanel::SetClip(const Ref<Object>& clip) { Player->Clip = clip ? &Cast<VideoClip>(*clip) : nullptr; }

void IntroVideoPanel::Play() {
  // OnFinished and OnGUI use this reference without looking it up, so Play must come before them.
  animator = GetComponent<Animator>();
  animator->SetTrigger(AppearTrigger);
  GetComponent<CanvasGroup>()->BlocksRaycasts = true;
  // Checked once, after 5 seconds. A film that starts at second 4 is playing by then and runs to
  // its end.
  InvokeAfter(LongestWait, &IntroVideoPanel::GiveUp);
  Player->SetTargetAudioSource(0, Player->GetComponent<AudioSource>());
  Player->LoopPointReached.AddListener(this, &IntroVideoPanel::OnFinished);
  if (Player->IsPrepared()) {
    Player->Play();
  } else {
    Player->PrepareCompleted.AddListener(Player, &VideoPlayer::Play);
  }
}

void IntroVideoPanel::OnFinished() {
  animator->SetTrigger(FinishTrigger);
  // Clicks reach the menu again from the start of the fade, not from its end.
  GetComponent<CanvasGroup>()->BlocksRaycasts = false;
}

/// Closes the panel if the film could not be loaded.
void IntroVideoPanel::GiveUp() {
  if (!Player->IsPlaying()) OnFinished();
}

void IntroVideoPanel::OnGUI() {
  // Input before the film starts is ignored, so it cannot use up the hint.
  if (!Player || !Player->IsPlaying()) return;
  const GuiEvent& input = *GuiEvent::Current();
  if (input.Type != EventType::KeyDown && input.Type != EventType::MouseDown) return;
  // The first key or click only shows the hint, even if it is Space. A click and then Space skips
  // the film, but a second click does not.
  if (HintShown && input.Type == EventType::KeyDown && input.KeyCode == KeyCode::Space) return OnFinished();
  animator->SetTrigger(HintTrigger);
  HintShown = true;
}

void IntroVideoPreparer::Awake() { GetComponentInChildren<VideoPlayer>(true)->Prepare(); }

namespace {

class IntroVideoSystem : public EntityLookup {
 public:
  struct IntroNode : NodeWith<IntroVideoPanel> {
    // Excludes a panel that is already playing, so that showing the home screen again does not
    // restart the film.
    Lacks<IntroPlayingMarker> Waiting;
  };

  IntroVideoSystem() { On<&IntroVideoSystem::PlayOnce>(); }

  void PlayOnce(HomeScreenShownEvent&, Node&, All<IntroNode> intro) {
    IntroVideoPanel& panel = *intro->Its;
    if (PlayerPrefs::GetInt(IntroVideoPanel::SeenKey, 0) != 0) return panel.DestroySelf();
    intro->Entity->AddComponentOf<IntroPlayingMarker>();
    intro->Entity->AddComponent(panel.GetGameObject()->AddComponent<TutorialInterruption>());
    // Stored when the film starts, so a player who quits halfway does not get it again.
    PlayerPrefs::SetInt(IntroVideoPanel::SeenKey, 1);
    panel.Play();
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, IntroVideoSystem);

}  // namespace

}  // namespace game
