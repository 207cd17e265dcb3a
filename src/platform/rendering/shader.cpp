/*
 * Turns shader files from the resources into assets and keeps them by path, together with the
 * global property values and the maximum LOD. `Find` puts "shaders/" before the name and leaves
 * the rest to `Load`, which looks in the map before it reads and parses. `Stop` resets all of this
 * state, but not the numbers from `GetPropertyId`, so those that callers have kept stay valid.
 */
#include "platform/rendering/shader.h"

#include <algorithm>
#include <map>

#include "platform/rendering/drawing.h"
#include "platform/rendering/shader_parser.h"
#include "platform/scenes/resources.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

std::map<std::string, Ref<Shader>, std::less<>> shaders_by_path;
PropertyValues globals;
int maximum_lod = std::numeric_limits<int>::max();

}  // namespace

Ref<Shader> Shader::Find(std::string_view name) { return Load("shaders/" + std::string(name)); }

Ref<Shader> Shader::Load(std::string_view path) {
  // An entry that is set but tests false is loaded anew below and replaced.
  const auto known = shaders_by_path.find(path);
  // A damaged shader is not read and reported again in every frame.
  if (known != shaders_by_path.end() && (known->second || !known->second.IsSet())) {
    return known->second;
  }
  const std::string file = std::string(path) + ".shader";
  const std::optional<std::string> text = Resources::LoadText(file);
  // A missing file leaves no entry, so a later call finds it if it has appeared by then.
  if (!text) return nullptr;
  // The entry exists before parsing starts, so a `ShaderError` leaves an unset one behind, which
  // the check above recognises.
  Ref<Shader>& shader = shaders_by_path[std::string(path)] = nullptr;
  try {
    // "shaders/Skybox/Cubemap" becomes "Skybox/Cubemap". Without a slash, `npos + 1` wraps to 0
    // and the whole path is the name.
    const std::string_view name = path.substr(std::min(path.find('/') + 1, path.size()));
    shader = CreateAsset<Shader>(name, ParseShader(*text));
  } catch (const ShaderError& e) {
    Console::Write(ConsoleType::Error, "Damaged shader " + file + ", " + e.what());
  }
  return shader;
}

int Shader::GetPropertyId(std::string_view name) {
  static std::map<std::string, int, std::less<>> ids;
  const auto known = ids.find(name);
  if (known != ids.end()) return known->second;
  // Taken before the insertion: the first name gets 1, the second 2, and none gets 0.
  const int id = static_cast<int>(ids.size()) + 1;
  ids.emplace(name, id);
  return id;
}

void Shader::SetGlobalFloat(int id, float value) { globals.Set(id, value); }
void Shader::SetGlobalTexture(int id, const Ref<Texture>& texture) { globals.Set(id, texture); }
const PropertyValues& Shader::GetGlobals() { return globals; }

int Shader::GetMaximumLod() { return maximum_lod; }
void Shader::SetMaximumLod(int level) { maximum_lod = level; }

bool Shader::IsSupported() const { return Drawing::CanRun(*this); }

const ShaderProperty* Shader::FindProperty(int id) const {
  const auto found = std::ranges::find(source_.Properties, id, &ShaderProperty::Id);
  return found == source_.Properties.end() ? nullptr : &*found;
}

void Shader::Stop() {
  shaders_by_path.clear();
  globals.Clear();
  maximum_lod = std::numeric_limits<int>::max();
}

}  // namespace Pellix::inline Platform
