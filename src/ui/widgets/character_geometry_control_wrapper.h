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

/// Shows a character's figure in an image of a screen, and can load a light pack for it.
class CharacterGeometryControlWrapper {
 public:
  // For cameras that draw into an image of a screen.
  /// Makes the camera draw before the canvas, which would otherwise show its previous picture.
  static constexpr int CAMERA_DEPTH = CameraDepth::UI - 1;
  static constexpr int CAMERA_LAYER = 10;

  static constexpr std::string_view CHARACTER_DETAILS_LIGHTPACK_UID = "lp_character_details_screen";
  static constexpr std::string_view BATTLE_END_LIGHTPACK_UID = "lp_battle_end_screen";

  /// `default_light_pack_uid`: for characters without their own light pack. `fov_constant`: the
  /// game constant with the field of view. `allow_manipulation`: the player can turn the figure.
  CharacterGeometryControlWrapper(std::string_view default_light_pack_uid,
                                  std::string_view fov_constant, bool allow_manipulation);
  CharacterGeometryControlWrapper(const CharacterGeometryControlWrapper&) = delete;
  CharacterGeometryControlWrapper& operator=(const CharacterGeometryControlWrapper&) = delete;

  /// `require_lighting`: hides the figure while its light pack, which lights the whole scene, is
  /// loading. `on_lighting_changed` is called after that load and by `Hide`. Later calls only
  /// change these two arguments.
  void Initialize(ITextureImage& frame, bool require_lighting,
                  std::function<void(bool is_lit)> on_lighting_changed = {},
                  GeometryManipulationControl::IdleTurn idle_turn = {});
  /// Does nothing before `Initialize`, or if it already shows this character.
  void Show(std::string_view character_uid, bool is_idle,
            std::function<void()> on_asset_loaded = {});
  void Hide();
  /// Turns the character to this angle, even while it is still loading.
  void Rotate(float degrees);
  /// Releases the figure and its light pack, without calling `on_lighting_changed`.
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
