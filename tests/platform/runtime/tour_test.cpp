/*
 * Sends one frame through its steps and compares the sequence of calls with a fixed string.
 * `Witness` implements the callbacks of several subsystems, which add words to `heard`, and
 * `MakeWitness` gives it the components that trigger them. The test then queues work for the
 * remaining steps, runs the frame, and runs a second one that quits. `heard` is shared, so it is
 * emptied before each stretch that is compared.
 */
#include <gtest/gtest.h>

#include "platform/animation/animation.h"
#include "platform/audio/audio.h"
#include "platform/graphics/graphics.h"
#include "platform/machine/machine.h"
#include "platform/machine/testing.h"
#include "platform/physics/contacts.h"
#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

std::string heard;

void Hear(const std::string& what) { heard += (heard.empty() ? "" : " ") + what; }

/// Records a call from every step of the frame.
struct Witness : Behaviour,
                 SoundFilter,
                 IUpdateSelectedHandler,
                 ContactListener,
                 IClipper,
                 CameraListener,
                 GuiListener {
  void Awake() override { Hear("Awake"); }
  void OnEnable() override { Hear("Enable"); }
  void OnAudioFilterRead(std::span<float>, int) override { Hear("Sound"); }
  void OnApplicationFocus(bool) override { Hear("Focus"); }
  void OnUpdateSelected(BaseEventData*) override { Hear("Selected"); }
  void Start() override { Hear("Start"); }
  void FixedUpdate() override { Hear("Fixed"); }
  void OnTriggerEnter(const Ref<Collider>&) override { Hear("Enter"); }
  void OnTriggerStay(const Ref<Collider>&) override { Hear("Stay"); }
  void Update() override { Hear("Update"); }
  void Delayed() { Hear("Delayed"); }
  // Resumes twice within the frame under test: after the delayed calls, and again after the GUI
  // step.
  Routine Wait() {
    co_await NextFrame();
    Hear("Routine");
    co_await EndOfFrame();
    Hear("EndOfFrame");
  }
  void ClipEnded() { Hear("Clip"); }
  void LateUpdate() override { Hear("Late"); }
  void ApplyClip() override { Hear("Canvas"); }
  void OnPreRender() override { Hear("Camera"); }
  void OnGUI() override { Hear("Gui"); }
  void OnApplicationQuit() override { Hear("Quit"); }
  void OnDisable() override { Hear("Disable"); }
  void OnDestroy() override { Hear("Destroy"); }
};

/// Creates a witness with components of every folder, inside a trigger.
Ref<Witness> MakeWitness() {
  // Neither the zone nor the witness is given a position, so they overlap from the start and the
  // first fixed step reports an entry.
  GameObject::Create("Zone")->AddComponent<BoxCollider>()->IsTrigger = true;
  auto object = GameObject::Create("Witness", [](GameObject& o) {
    o.AddComponent<Witness>();
    auto source = o.AddComponent<AudioSource>();
    source->Clip = New<AudioClip>("Hum", 10);
    source->PlayOnAwake = true;
    o.AddComponent<SphereCollider>();
    o.AddComponent<Rigidbody>()->IsKinematic = true;
    // The clip lasts 0.01 s, less than the 0.04 s frame, so its end falls inside that frame.
    o.AddComponent<Animator>()->Controller.State("Nod", 0.01f).AtEnd(&Witness::ClipEnded);
    o.AddComponent<Camera>();
  });
  GameObject::Create("Events")->AddComponent<EventSystem>()->SetSelectedGameObject(object);
  return object->GetComponent<Witness>();
}

}  // namespace

/// Runs a frame in which every step has something to do, and then the last frame of the run.
TEST(RuntimeTour, AFrameRunsItsStepsInOrder) {
  SceneManager::Define("Next", [] { GameObject::Create("Newcomer")->AddComponent<Witness>(); });
  Runtime runtime;
  // Loses the focus and lets an empty frame pass, so that `Focus(true)` later is a change to
  // report.
  Focus(false);
  runtime.Frame(0);
  heard.clear();
  auto witness = MakeWitness();
  EXPECT_EQ(std::exchange(heard, {}), "Awake Enable");

  // These calls are in the opposite order of the steps, because their order must not matter.
  Frame::Ended().AddListener([] { Hear("Ended"); });
  // The scene is not loaded at once: `Newcomer` wakes after the old witness is destroyed, near the
  // end of the frame.
  SceneManager::LoadScene("Next");
  // The witness still takes part in the whole frame and gets `Disable` and `Destroy` only after
  // `EndOfFrame`.
  Object::Destroy(witness);
  ClipperRegistry::Register(witness);
  witness->StartCoroutine(witness->Wait());
  witness->InvokeAfter(0, &Witness::Delayed);
  auto request = WebRequest::Get("https://game.example/news");
  request->OnCompleted([](AsyncOperation&) { Hear("Transfer"); });
  request->Send();
  Focus(true);

  // 0.04 s gives two fixed steps. The trigger is entered after the first and stayed in after the
  // second, hence `Fixed Enter Fixed Stay`.
  EXPECT_TRUE(runtime.Frame(0.04f));
  EXPECT_EQ(std::exchange(heard, {}),
            "Sound Focus Transfer Selected Start Fixed Enter Fixed Stay Update Delayed Routine Clip Late Canvas Camera "
            "Gui EndOfFrame Disable Destroy Awake Enable Ended");

  Application::Quitting().AddListener([] { Hear("Quitting"); });
  Application::Quit();
  // The behaviour is now `Newcomer`, which has no camera, collider or sound source, so those steps
  // are silent. Game time reaches 0.05 s, before the fixed step due at 0.06 s. The quit calls come
  // after the ordinary steps, and `Frame` returns false to end the run.
  EXPECT_FALSE(runtime.Frame(0.01f));
  EXPECT_EQ(heard, "Start Update Late Gui Ended Quit Quitting Disable Destroy");
}
