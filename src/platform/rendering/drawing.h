#pragma once

#include <memory>

#include "platform/math/vector.h"

namespace Pellix::inline Platform {

class BackEnd;
class Camera;
class Drawable;
class Material;
class RenderTexture;
class SceneObject;
class Shader;
class Texture;
template <class T>
class Ref;

/// Renders the scene once a frame. Without a back end nothing is drawn, and everything else works
/// as usual.
class Drawing {
 public:
  /// Null if this process draws nothing.
  static BackEnd* GetBackEnd();

  /// While set, `DrawFrame` does nothing. For tests and tools that look at few of their frames.
  static void SetSkipsFrames(bool skips);

  // Called when components are enabled and disabled.
  static void Add(Drawable& drawable);
  static void Remove(Drawable& drawable);
  /// Sets a camera outside of the scene that draws after all others, or null for none.
  static void SetLastCamera(Camera* camera);
  /// Reports, once for each object, that infinite or NaN values keep it from being drawn.
  static void ReportNowhere(const Ref<SceneObject>& object);

 private:
  friend class Application;
  friend class Camera;
  friend class Screen;
  friend class Shader;

  static void Start(std::unique_ptr<BackEnd> back_end);
  static void BeginFrame();
  static void DrawFrame();
  static void Stop();

  static void AddCamera(Camera& camera);
  static void RemoveCamera(Camera& camera);

  static void DrawCamera(Camera& camera);
  static void ClearScreen(bool depth, bool color, const Color& value);
  static bool CanRun(const Shader& shader);
};

/// Fills `target` (null: the screen) with `source`, drawn by a pass of the material's shader, which
/// reads the source as "_MainTex".
void Draw(const Ref<Texture>& source, const Ref<RenderTexture>& target,
          const Ref<Material>& material, int pass = 0);

}  // namespace Pellix::inline Platform
