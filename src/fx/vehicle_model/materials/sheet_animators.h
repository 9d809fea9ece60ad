#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Textures of effects that contain several frames in rows and columns.
struct TextureSheet {
  static inline const PropertyId Textures[] = {"_MainTex", "_Mask", "_Distortion", "_Cutout"};

  static Vector2 FrameSize(int rows, int columns) {
    return {1 / static_cast<float>(columns), 1 / static_cast<float>(rows)};
  }
  static Vector2 FrameOffset(int frame, int rows, int columns);
};

/// Plays the frames of a sheet, on its own renderer or projector or on a list of materials.
class SheetAnimator : public Behaviour {
 public:
  std::vector<Ref<Material>> Materials;
  int Rows = 4, Columns = 4;
  float FramesPerSecond = 20;
  int StartFrame = 0;        // offset in frames from one listed material to the next
  Vector2 TileSizeOverride;  // zero for the size of one frame
  bool Loop = true, Reverse = false, RandomStart = false;
  bool AnimateSecondTexture = false, AnimateThirdTexture = false, AnimateFourthTexture = false;
  FIELDS(Behaviour, Materials, Rows, Columns, FramesPerSecond, StartFrame, TileSizeOverride, Loop, Reverse, RandomStart,
         AnimateSecondTexture, AnimateThirdTexture, AnimateFourthTexture)

  int CurrentFrame = 0, FrameCount = 0, PlayedFrames = 0;
  bool Initialized = false, Playing = false, StepRoutineRunning = false;

  void Start() override;
  void OnEnable() override;
  void OnDisable() override;
  void Play();
  void Stop() { Playing = false; }
  void SetMaterial(const Ref<Material>& material);
  void Initialize();

 private:
  Routine Steps();
  void Step();
  void Place(const Ref<Material>& material, const Vector2& offset, const Vector2* scale = nullptr) const;
  bool IsAnimated(int texture) const;

  Ref<Material> target;
};

/// Plays the frames of one sheet once, then switches to `SecondMaterial`.
class TwoSheetAnimator : public Behaviour {
 public:
  int Rows = 4, Columns = 4, SecondRows = 4, SecondColumns = 4;
  float FramesPerSecond = 20;
  bool AnimateSecondTexture = false;
  Ref<Material> SecondMaterial;
  FIELDS(Behaviour, Rows, Columns, SecondRows, SecondColumns, FramesPerSecond, AnimateSecondTexture, SecondMaterial)

  int CurrentFrame = 0, FrameCount = 0, PlayedFrames = 0;
  bool Playing = false, OnSecondSheet = false;

  void Awake() override { SetupSheet(Rows, Columns); }
  void OnEnable() override;
  void OnDisable() override { StopAllCoroutines(); }
  void Stop() { Playing = false; }
  void SetupSheet(int rows, int columns);

 private:
  Routine Steps();
};

/// To the entity of a TextureStepScroller, after each pause.
struct TextureStepEvent : EcsEvent {};

/// Moves textures sideways in steps, with pauses between them.
class TextureStepScroller : public Behaviour, public IComponent {
 public:
  int MaterialIndex = 1;
  float Speed = 1;         // texture widths per second
  float PauseTime = 0.2f;  // seconds
  float StepsPerCycle = 36;
  std::vector<std::string> TextureNames = {"_MainTex",     "_BumpMap",   "_EmissionMap",
                                           "_MetallicMap", "_DetailMap", "_Mask"};
  FIELDS(Behaviour, MaterialIndex, Speed, PauseTime, StepsPerCycle, TextureNames)

  Ref<Material> ScrollMaterial;
  std::shared_ptr<IEntity> Target;
  float Offset = 0, StepSize = 0, Travelled = 0;  // in texture widths
  float PauseLeft = 0;                            // seconds
  bool SendPending = false;

  void Setup(const Ref<Renderer>& renderer, IEntity& target);  // throws IndexError if there is no such material
  void RestartSteps();
  void SendStepEvent();
  void StartScrolling() { SetEnabled(true); }
  void StopScrolling() { SetEnabled(false); }
  void Update() override;
};

}  // namespace game
