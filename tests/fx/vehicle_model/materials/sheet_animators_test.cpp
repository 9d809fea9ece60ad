/*
 * Texture sheets are animated by moving the texture offset of a material from frame to frame. The
 * tests cover sheets on renderers, on listed materials and on a projector, a pair of sheets played
 * in turn, and a scroller that is run by a system for an entity. Time is simulated, so the number
 * of frames follows from the frame rate and the time that was run.
 */
#include "fx/vehicle_model/materials/sheet_animators.h"

#include "fx/vehicle_model/model_world.h"
#include "platform/graphics/light.h"

using namespace test;

namespace {

// Loads the one system that the scroller test needs; the other sheets animate themselves as
// components.
class SheetTest : public ModelTest {
 protected:
  SheetTest() : ModelTest({"TextureStepScrollerSystem"}) {}

  // Gives the object a renderer with its own new materials before T is added, so that T finds
  // them. The set callback runs last, still before the first frame.
  template <class T>
  Ref<T> Make(const std::function<void(T&)>& set, int materials = 1) {
    return GameObject::Create("Sheet",
                              [&](GameObject& object) {
                                std::vector<Ref<Material>> list;
                                for (int i = 0; i < materials; ++i) list.push_back(NewMaterial());
                                object.AddComponent<MeshRenderer>()->SetMaterials(list);
                                set(*object.AddComponent<T>());
                              })
        ->template GetComponent<T>();
  }
  static Vector2 Offset(const Component& sheet) {
    return sheet.GetComponent<Renderer>()->Material()->GetTextureOffset("_MainTex");
  }
};

}  // namespace

TEST_F(SheetTest, PlaysItsFramesOncePerActivation) {
  Ref<SheetAnimator> sheet = Make<SheetAnimator>([](SheetAnimator& made) {
    made.Loop = false;
    made.FramesPerSecond = 16;
  });
  for (int use = 0; use < 2; ++use) {
    world.Frame(0);
    // Four frames make a row, so frame 4 is at the left edge, a quarter of the sheet below the top
    // value of 1.
    EXPECT_EQ(Offset(*sheet), Vector2(0, 0.75f)) << "the first one is frame 4";
    EXPECT_EQ(sheet->GetComponent<Renderer>()->Material()->GetTextureScale("_MainTex"), Vector2(0.25f, 0.25f));
    // 16 frames at 16 per second take 1 s. The extra 0.2 s shows that a sheet without a loop does
    // not begin again.
    Run(1.2f);
    EXPECT_EQ(sheet->PlayedFrames, 16);
    EXPECT_FALSE(sheet->StepRoutineRunning);
    sheet->GetGameObject()->SetActive(false);
    sheet->GetGameObject()->SetActive(true);
  }
  // The last activation above has started a third run. After 0.3 s about 4 of the 16 frames are
  // over, so the sheet is disabled on the way.
  Run(0.3f);
  sheet->SetEnabled(false);  // during the animation
  int played = sheet->PlayedFrames;
  Run(0.3f);
  EXPECT_EQ(sheet->PlayedFrames, played);
  sheet->SetEnabled(true);
  Run(0.3f);
  EXPECT_GE(sheet->PlayedFrames, 4) << "a sheet that was stopped on the way is not frozen";
}

TEST_F(SheetTest, ListedMaterialsShowDifferentFrames) {
  std::vector<Ref<Material>> list = {NewMaterial(), NewMaterial(), NewMaterial()};
  Ref<SheetAnimator> sheet = Make<SheetAnimator>([&](SheetAnimator& made) {
    made.Materials = list;
    made.StartFrame = 2;
    made.AnimateThirdTexture = true;
  });
  world.Frame(0);
  for (int i = 0; i < 3; ++i) {
    // Each material is two frames ahead of the one before: 2, 4 and 6 frames after the current
    // one. The remainder by 16 wraps round the 4 by 4 sheet.
    int frame = sheet->CurrentFrame + 2 * (i + 1);
    EXPECT_EQ(list[i]->GetTextureOffset("_Distortion"), TextureSheet::FrameOffset(frame % 16, 4, 4));
    EXPECT_EQ(list[i]->GetTextureOffset("_Mask"), Vector2::Zero);
  }
}

TEST_F(SheetTest, ProjectorGetsItsOwnMaterial) {
  Ref<Material> shared = NewMaterial();
  Ref<Projector> projector = GameObject::Create("Spot", [&](GameObject& object) {
                               object.AddComponent<Projector>()->Material = shared;
                               object.AddComponent<SheetAnimator>();
                             })->GetComponent<Projector>();
  world.Frame(0);
  // The animator must replace the material by a copy, or every other user of the shared one would
  // move with it.
  EXPECT_NE(projector->Material, shared);
  EXPECT_NE(projector->Material->GetTextureOffset("_MainTex"), Vector2::Zero);
  EXPECT_EQ(shared->GetTextureOffset("_MainTex"), Vector2::Zero);
}

TEST_F(SheetTest, SecondSheetStartsAfterTheWholeFirstSheet) {
  Ref<Material> second = NewMaterial();
  Ref<TwoSheetAnimator> sheet = Make<TwoSheetAnimator>([&](TwoSheetAnimator& made) {
    made.FramesPerSecond = 16;
    made.SecondMaterial = second;
  });
  Run(0.9f);
  EXPECT_FALSE(sheet->OnSecondSheet);
  // The first frame counts at once. 0.9 s holds 14 full frame times, so the count is 15 and the
  // last frame of the first sheet is still to come.
  EXPECT_EQ(sheet->PlayedFrames, 15);
  Run(0.2f);
  EXPECT_TRUE(sheet->OnSecondSheet);
  EXPECT_EQ(sheet->PlayedFrames, 16);
  EXPECT_EQ(sheet->GetComponent<Renderer>()->SharedMaterial(), second);
}

TEST_F(SheetTest, EachStepIsFollowedByAPauseAndAnEvent) {
  watched = {"TextureStepEvent"};
  IEntity& part = AddPart("Track");
  part.GetComponentOf<PartRendererComponent>().Renderer->SetMaterials({NewMaterial(), NewMaterial()});
  Ref<TextureStepScroller> steps = GameObject::Create("Steps")->AddComponent<TextureStepScroller>();
  steps->StepsPerCycle = 16;
  steps->PauseTime = 0.25f;
  part.AddComponent(steps);
  Ref<Material> material = part.GetComponentOf<PartRendererComponent>().Renderer->Materials()[1];
  // One of the 16 steps takes 1/16 s, which is 4 of these 64ths.
  Run(4 / 64.0f);
  EXPECT_EQ(material->GetTextureOffset("_Mask"), Vector2(1 / 16.0f, 0));
  EXPECT_TRUE(events.empty());
  // The offset stands still during the pause. The event comes with the frame after it, together
  // with the next movement.
  Run(0.25f);
  EXPECT_EQ(material->GetTextureOffset("_Mask"), Vector2(1 / 16.0f, 0));
  Run(1 / 64.0f);
  EXPECT_EQ(events.size(), 1u);
  EXPECT_GT(material->GetTextureOffset("_Mask").X, 1 / 16.0f);

  // One past the two materials. The failed setup must also let go of the material that was
  // scrolled before.
  steps->MaterialIndex = 2;
  EXPECT_THROW(steps->Setup(part.GetComponentOf<PartRendererComponent>().Renderer, part), IndexError);
  EXPECT_FALSE(steps->ScrollMaterial);
}
