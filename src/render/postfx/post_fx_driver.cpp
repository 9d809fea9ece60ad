/*
 * Runs a chain of screen effects on a camera, driven by the camera's callbacks. OnPreCull binds
 * the profile and the camera to the Stack and shifts the projection, OnPreRender records command
 * buffers, OnRenderImage processes the picture, OnPostRender restores the projection and OnGUI
 * draws debug views. The later callbacks do their work only once the Stack is prepared; until then
 * the picture is copied unchanged. The Stack holds the effects, the material and texture caches
 * they share through the context, and the last profile they saw. Enabling creates it and disabling
 * disposes of it.
 */
#include "render/postfx/post_fx_driver.h"

#include "render/postfx/stack/anti_aliasing.h"
#include "render/postfx/stack/custom_lut.h"
#include "render/postfx/stack/debug_views.h"
#include "render/postfx/stack/depth_normals_renderer.h"
#include "render/postfx/stack/dither.h"
#include "render/postfx/stack/exposure.h"
#include "render/postfx/stack/focus_blur.h"
#include "render/postfx/stack/fog.h"
#include "render/postfx/stack/fringe.h"
#include "render/postfx/stack/glow.h"
#include "render/postfx/stack/grading.h"
#include "render/postfx/stack/grain.h"
#include "render/postfx/stack/motion_blur.h"
#include "render/postfx/stack/occlusion.h"
#include "render/postfx/stack/reflection.h"
#include "render/postfx/stack/vignette.h"

namespace game {
namespace {

const bool hasShader = DefineFxShaders({{"Composite"}});
const PropertyId ExposureId = "_AutoExposure";

}  // namespace

/// The effects of an enabled driver, and the objects that they have created.
class PostFxDriver::Stack {
 public:
  bool IsPrepared() const { return context.Profile && context.Camera; }
  // True once Prepare has stored a profile, which tells a stack that has worked from a fresh one.
  bool IsUsed() const { return lastProfile.Memory(); }

  // Has to run before the other steps of a frame. Each effect gets its context and model first,
  // because the steps below ask the effects for their models and activity.
  void Prepare(const Ref<PostFxProfile>& profile, const Ref<Camera>& camera) {
    context.Reset();
    context.Profile = profile;
    context.Camera = camera;
    context.Materials = &materials;
    context.Textures = &textures;
    for (PostFxEffect* effect : effects) effect->Init(context, effect->ModelIn(*profile));
    // With a new profile, effects that are on in it drop what they built for the old one.
    // effectStates stays as it is, so an effect that is on in both profiles gets no OnEnable
    // afterwards; OnDisable must leave it able to go on working.
    if (profile != lastProfile.Object()) {
      for (PostFxEffect* effect : effects) {
        if (effect->Model().Enabled()) effect->OnDisable();
      }
      lastProfile = profile;
    }
    ObserveSwitches();
    RequestDepthTextures(*camera);
  }

  void Jitter(const std::function<Matrix4x4(Vector2)>& projection) {
    if (Jitters()) temporalAa.SetProjectionMatrix(projection);
  }
  void EndJitter() {
    // Without this, the next frame would store the shifted matrix as the camera's unshifted one,
    // because SetProjectionMatrix starts from the current projection.
    if (Jitters()) context.Camera->ResetProjectionMatrix();
  }

  void RecordCommandBuffers() {
    // Inactive effects are visited too, so that the buffer of an effect that has just become
    // inactive is detached.
    for (PostFxCommandBufferEffect* effect :
         std::initializer_list<PostFxCommandBufferEffect*>{&debugView, &occlusion, &reflection, &fog, &motionBlur}) {
      RunCommandBufferEffect(*effect);
    }
  }

  // Order of the passes: temporal anti-aliasing, lens effects, composite, edge anti-aliasing.
  // source is redirected to the latest intermediate texture, and the last pass writes to
  // destination.
  void Render(Ref<RenderTexture> source, const Ref<RenderTexture>& destination) {
    // Covers each return below, so the intermediate textures live until the last pass has read
    // them.
    ScopeExit release([this] { textures.ReleaseAll(); });
    const bool hasEdgePass = edgeAa.Active(), isTemporal = temporalAa.Active();
    const Ref<Material> composite = context.PlainMaterial("Composite");
    if (isTemporal) {
      Ref<RenderTexture> resolved = textures.Get(source);
      temporalAa.Render(source, resolved);
      source = resolved;
    }
    bool compositeUsed = PrepareLens(source, composite, isTemporal);
    // The operator |= evaluates its right side even if compositeUsed is already true. With || the
    // material would miss the settings of these effects.
    compositeUsed |= TryPrepareComposite({&fringe, &grading, &vignette, &customLut}, composite);

    if (hasEdgePass) {
      // Applied in the last pass, because the edge pass would smooth the noise away.
      TryPrepareComposite({&grain, &dither}, context.PlainMaterial(EdgeAaFx::ShaderName));
      // The extra texture is needed only if the composite changes something; otherwise the edge
      // pass reads source directly.
      if (compositeUsed) {
        Ref<RenderTexture> composed = textures.Get(source);
        Graphics::Blit(source, composed, composite, 0);
        source = composed;
      }
      return edgeAa.Render(source, destination);
    }
    compositeUsed |= TryPrepareComposite({&grain, &dither}, composite);
    if (!compositeUsed) return Graphics::Blit(source, destination);
    if (!FxGraphicsUtil::IsLinearColorSpace()) composite->EnableKeyword("GAMMA_SPACE");
    Graphics::Blit(source, destination, composite, 0);
  }

  // Draws at most one overlay: the mode must select it and its effect must be active.
  void DrawDebugView() {
    using View = DebugViewFxSettings;
    if (exposure.Active() && context.ShowsView(View::Exposure)) {
      exposure.DrawDebugView();
    } else if (grading.Active() && context.ShowsView(View::GradingLut)) {
      grading.DrawDebugView();
    } else if (customLut.Active() && context.ShowsView(View::CustomLut)) {
      customLut.DrawOnScreen();
    }
  }

  void ResetTemporalEffects() {
    temporalAa.ResetHistory();
    motionBlur.ResetHistory();
    exposure.ResetHistory();
  }

  /// Includes effects whose model is switched off: they can still have objects.
  void Dispose() {
    for (PostFxCommandBufferEffect* effect : commandBuffers.Keys()) RemoveCommandBuffer(*effect);
    // Without a stored profile, Prepare has not run and the effects were never initialised.
    if (lastProfile.Memory()) {
      for (PostFxEffect* effect : effects) effect->OnDisable();
    }
    if (context.Camera) context.Camera->StackDepthTextureMode = DepthTexture::None;
    // The caches go after the effects, whose OnDisable above may still use them.
    depthNormals.Dispose();
    materials.Dispose();
    textures.Dispose();
    FxGraphicsUtil::DisposeQuad();
  }

 private:
  // Keeps the event under which the buffer was attached, because the effect may report another one
  // by the time the buffer is removed.
  struct AttachedBuffer {
    CameraEvent Event;
    Ref<CommandBuffer> Buffer;
  };

  /// Informs effects whose models were switched since the last frame. Those switched off come first.
  void ObserveSwitches() {
    for (bool on : {false, true}) {
      for (std::size_t i = 0; i < effects.size(); ++i) {
        // Acts only on a difference. For example, an effect that is on but has the state false is
        // skipped in the first round and gets OnEnable in the second; in the next frame its state
        // is true and nothing happens.
        if (effects[i]->Model().Enabled() != on || effectStates[i] == on) continue;
        effectStates[i] = on;
        on ? effects[i]->OnEnable() : effects[i]->OnDisable();
      }
    }
  }

  void RequestDepthTextures(Camera& camera) {
    int flags = DepthTexture::None;
    for (PostFxEffect* effect : effects) {
      if (effect->Active()) flags |= effect->CameraFlags();
    }
    // If the separate renderer supplies depth and normals, the camera is not asked for them as
    // well. In the other branch its texture is released, as no active effect needs it or the
    // camera provides it.
    if (DepthNormalsRenderer::Enabled && (flags & DepthTexture::DepthNormals)) {
      flags &= ~DepthTexture::DepthNormals;
      depthNormals.Render(camera);
    } else {
      depthNormals.ReleaseTexture();
    }
    // Assigned rather than added, so that a texture requested only by an effect that is now
    // inactive is no longer requested.
    camera.StackDepthTextureMode = flags;
  }

  // Full-screen debug views such as Depth are shown without jitter, while the Exposure view keeps
  // it. Jitter and EndJitter both ask this, so the answer must not change between them within a
  // frame.
  bool Jitters() const {
    return temporalAa.Active() && !context.Profile->Get<DebugViewFxModel>().IsFullScreenDebugView();
  }

  void RunCommandBufferEffect(PostFxCommandBufferEffect& effect) {
    if (!effect.Active()) return RemoveCommandBuffer(effect);
    // The attached buffer is emptied and filled again, so commands do not pile up from frame to
    // frame.
    CommandBuffer& buffer = GetCommandBuffer(effect);
    buffer.Clear();
    effect.Populate(buffer);
  }
  CommandBuffer& GetCommandBuffer(PostFxCommandBufferEffect& effect) {
    const AttachedBuffer* attached = commandBuffers.Find(&effect);
    // A buffer is tied to its event on the camera. If the effect now wants another event, the
    // buffer is detached and a new one attached.
    if (attached && attached->Event == effect.CameraEvent()) return *attached->Buffer;
    RemoveCommandBuffer(effect);
    return AddCommandBuffer(effect);
  }
  CommandBuffer& AddCommandBuffer(PostFxCommandBufferEffect& effect) {
    // The assignment yields the stored entry, so event and buffer refer to the map's own values,
    // and the returned reference stays valid while the entry exists.
    auto& [event, buffer] = commandBuffers[&effect] = {effect.CameraEvent(), New<CommandBuffer>()};
    buffer->SetName(effect.BufferName());
    context.Camera->AddCommandBuffer(event, buffer);
    return *buffer;
  }
  void RemoveCommandBuffer(PostFxCommandBufferEffect& effect) {
    const AttachedBuffer* attached = commandBuffers.Find(&effect);
    if (!attached) return;
    // If the camera is gone there is nothing to detach from, but the entry is still dropped.
    if (context.Camera) context.Camera->RemoveCommandBuffer(attached->Event, attached->Buffer);
    commandBuffers.Remove(&effect);
  }

  /// Runs the effects that change the picture before the last pass. Returns true if one of them is active.
  bool PrepareLens(const Ref<RenderTexture>& source, const Ref<Material>& composite, bool isTemporal) {
    const bool adapts = exposure.Active(), focuses = focusBlur.Active();
    // White takes the place of the measured exposure, so that the composite and the glow have a
    // texture to read when exposure is off.
    const Ref<Texture> brightness =
        adapts ? Ref<Texture>(exposure.Prepare(source)) : Ref<Texture>(FxGraphicsUtil::WhiteTexture());
    composite->SetTexture(ExposureId, brightness);
    if (focuses) {
      const float blending = context.Profile->Get<AntiAliasFxModel>().Settings.MovingBlend;
      focusBlur.Prepare(source, composite, isTemporal, temporalAa.LastJitter(), blending);
    }
    const bool glows = glow.Active();
    if (glows) glow.Prepare(source, composite, brightness);
    return adapts || focuses || glows;
  }

  // Writes the settings of the active candidates into the material without drawing. Visits all of
  // them, even after finding an active one.
  static bool TryPrepareComposite(std::initializer_list<PostFxCompositeEffect*> candidates,
                                  const Ref<Material>& material) {
    bool isAnyActive = false;
    for (PostFxCompositeEffect* effect : candidates) {
      if (!effect->Active()) continue;
      effect->Prepare(*material);
      isAnyActive = true;
    }
    return isAnyActive;
  }

  // Declared before the effects, so the caches are destroyed after them. The context points to
  // both caches and the array below to the effects, so a Stack must stay at its address.
  FxMaterialCache materials;
  FxTextureCache textures;
  PostFxContext context;
  Hold<PostFxProfile> lastProfile;  // kept alive, because the effects refer to its models
  DepthNormalsRenderer depthNormals;
  // Has an entry only for effects whose buffer is attached.
  OrderedMap<PostFxCommandBufferEffect*, AttachedBuffer> commandBuffers;

  DebugViewFx debugView;
  OcclusionFx occlusion;
  ReflectionFx reflection;
  FogFx fog;
  MotionBlurFx motionBlur;
  TemporalAaFx temporalAa;
  ExposureFx exposure;
  FocusBlurFx focusBlur;
  GlowFx glow;
  FringeFx fringe;
  GradingFx grading;
  CustomLutFx customLut;
  GrainFx grain;
  VignetteFx vignette;
  DitherFx dither;
  EdgeAaFx edgeAa;
  // There are 16 effects for the 15 models of a profile, because temporalAa and edgeAa read the
  // same settings. The index of an effect here is also its index in effectStates.
  const std::array<PostFxEffect*, 16> effects{&debugView, &occlusion, &reflection, &fog,    &motionBlur, &temporalAa,
                                              &exposure,  &focusBlur, &glow,       &fringe, &grading,    &customLut,
                                              &grain,     &vignette,  &dither,     &edgeAa};
  std::array<bool, 16> effectStates{};  // the last state that each effect was informed of
};

PostFxDriver::PostFxDriver() = default;
// Defined here because the unique_ptr can destroy a Stack only where that class is complete.
PostFxDriver::~PostFxDriver() = default;

bool PostFxDriver::IsPrepared() const { return Profile && stack && stack->IsPrepared(); }

void PostFxDriver::ResetTemporalEffects() {
  if (stack) stack->ResetTemporalEffects();
}

void PostFxDriver::OnEnable() {
  stack = std::make_unique<Stack>();
  // Skips the layout events, as OnGUI draws only on Repaint.
  UseGuiLayout = false;
}

void PostFxDriver::OnPreCull() {
  Ref<Camera> camera = GetComponent<Camera>();
  if (!camera || !stack) return;
  if (!Profile) {
    // The new stack is unused, so the restart happens once and not in each frame without a
    // profile.
    if (stack->IsUsed()) {  // restarts the stack, to remove the commands that it has recorded
      OnDisable();
      OnEnable();
    }
    return;
  }
  stack->Prepare(Profile, camera);
  stack->Jitter(JitteredProjection);
}

void PostFxDriver::OnPreRender() {
  if (IsPrepared()) stack->RecordCommandBuffers();
}

void PostFxDriver::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // The destination has to be filled even if no effect can run.
  if (!IsPrepared()) return Graphics::Blit(source, destination);
  stack->Render(source, destination);
}

void PostFxDriver::OnPostRender() {
  if (IsPrepared()) stack->EndJitter();
}

void PostFxDriver::OnGUI() {
  const GuiEvent* event = GuiEvent::Current();
  if (event && event->Type == EventType::Repaint && IsPrepared()) stack->DrawDebugView();
}

void PostFxDriver::OnDisable() {
  // The member is emptied before Dispose runs, so a second call does nothing and callbacks find no
  // stack.
  if (std::unique_ptr<Stack> ended = std::move(stack)) ended->Dispose();
}

}  // namespace game
