#include "platform/blueprints/asset_reader.h"

#include <algorithm>

#include "platform/animation/animator_controller.h"
#include "platform/audio/audio_clip.h"
#include "platform/blueprints/blueprint.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/rendering/material_source.h"
#include "platform/rendering/mesh.h"
#include "platform/system/console.h"
#include "platform/ui/sprite_source.h"

namespace Pellix::inline Platform {

namespace {

template <class T>
std::unique_ptr<T> ReadNamed(std::string_view name, ByteView data) {
  auto asset = std::make_unique<T>(name);
  ReadRecord(data, *asset);
  return asset;
}

template <class T>
T ReadSource(ByteView data) {
  T source;
  ReadRecord(data, source);
  return source;
}

std::unique_ptr<Mesh> ReadMesh(std::string_view name, ByteView data) {
  auto mesh = ReadNamed<Mesh>(name, data);
  const size_t bone_count = std::max<size_t>(mesh->GetBones().size(), 1);
  for (const BoneWeights& weights : mesh->GetBoneWeights()) {
    for (const uint8_t bone : weights.Bones) {
      if (bone >= bone_count) throw RecordError();
    }
  }
  return mesh;
}

std::unique_ptr<AudioClip> ReadSound(std::string_view name, ByteView data) {
  auto clip = ReadNamed<AudioClip>(name, data);
  if (clip->SamplesPerSecond <= 0) throw RecordError();
  return clip;
}

std::unique_ptr<EngineObject> Read(AssetKind kind, std::string_view name, ByteView data,
                                   const AssetFinder& find_asset) {
  switch (kind) {
    case AssetKind::Mesh:
      return ReadMesh(name, data);
    case AssetKind::Material:
      return ReadSource<MaterialSource>(data).Build(name, find_asset);
    case AssetKind::Blueprint:
      return ReadSource<Blueprint>(data).Build(find_asset);
    case AssetKind::AnimationClip:
      return ReadNamed<AnimationClip>(name, data);
    case AssetKind::AnimatorController: {
      auto controller = ReadNamed<AnimatorController>(name, data);
      controller->Link(find_asset);
      return controller;
    }
    case AssetKind::AudioClip:
      return ReadSound(name, data);
    case AssetKind::Sprite:
      return ReadSource<SpriteSource>(data).Build(name, find_asset);
    case AssetKind::Bytes:
    case AssetKind::Texture:
    case AssetKind::Cubemap:
    case AssetKind::Texture3D:
      break;
  }
  throw RecordError();
}

}  // namespace

std::unique_ptr<EngineObject> ReadAsset(AssetKind kind, std::string_view name, ByteView data,
                                        const AssetFinder& find_asset) {
  try {
    return Read(kind, name, data, find_asset);
  } catch (const RecordError&) {
    Console::Write(ConsoleType::Warning, "Damaged in its bundle: " + std::string(name));
    return nullptr;
  }
}

}  // namespace Pellix::inline Platform
