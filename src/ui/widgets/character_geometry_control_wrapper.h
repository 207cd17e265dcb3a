#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "camera_input/camera_layer.h"
#include "camera_input/rendering/rendering_manager.h"
#include "core/vantor.h"
#include "ui/framework/controls/geometry_manipulation_control.h"

namespace Vantor {

/// Shows one character's figure in an image of a screen, in a light that suits it.
class CharacterGeometryControlWrapper {
 public:
  // For cameras that draw into an image of a screen.
  /// Drawn before the canvas, which would otherwise show the picture of the last frame.
  static constexpr int CAMERA_DEPTH = CameraDepth::UI - 1;
  static constexpr int CAMERA_LAYER = 10;

  static constexpr std::string_view CHARACTER_DETAILS_LIGHTPACK_UID = "lp_character_details_screen";
  static constexpr std::string_view BATTLE_END_LIGHTPACK_UID = "lp_battle_end_screen";

  /// The light pack is for characters without one of their own. `fov_constant`: the game constant
  /// with the field of view. `allow_manipulation`: the player can turn the figure.
  CharacterGeometryControlWrapper(std::string_view default_light_pack_uid,
                                  std::string_view fov_constant, bool allow_manipulation);
  CharacterGeometryControlWrapper(const CharacterGeometryControlWrapper&) = delete;
  CharacterGeometryControlWrapper& operator=(const CharacterGeometryControlWrapper&) = delete;

  /// With `require_lighting` the figure waits for its light pack, which lights the whole scene;
  /// `on_lighting_changed` is called when that wait is over, and by `Hide`. Later calls change only
  /// these two arguments.
  void Initialize(ITextureImage& frame, bool require_lighting,
                  std::function<void(bool is_lit)> on_lighting_changed = {},
                  GeometryManipulationControl::IdleTurn idle_turn = {});
  /// Does nothing before `Initialize`, or if it already shows this character.
  void Show(std::string_view character_uid, bool is_idle,
            std::function<void()> on_asset_loaded = {});
  void Hide();
  /// Turns the character that it shows, even while that is still loading.
  void Rotate(float degrees);
  /// Releases figure and light, without a callback.
  void Unload();

  bool IsEnabled() const { return control_ && control_->IsEnabled(); }

 private:
  static constexpr std::string_view CHARACTER_LIGHTPACK_UID_PREFIX = "lp_";

  void LoadLighting();
  void OnLightPackLoaded(const Ref<SceneGIData>& pack);

  const std::string default_light_pack_uid_;
  const std::string fov_constant_;
  const bool allow_manipulation_;
  bool require_lighting_ = false;
  std::function<void(bool)> on_lighting_changed_;

  std::unique_ptr<GeometryAnimationControl> control_;
  std::string character_uid_;
  LightPackHandle light_pack_;
};

}  // namespace Vantor
