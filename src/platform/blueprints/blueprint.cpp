#include "platform/blueprints/blueprint.h"

#include "platform/blueprints/component_types.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/console.h"

namespace Pellix::inline Platform {

namespace {

/// The components of one object, as blueprints describe them.
class PartBuilder {
 public:
  PartBuilder(std::string place, const AssetFinder& find_asset)
      : place_(std::move(place)), find_asset_(find_asset) {}

  void AddTo(SceneObject& object, const Blueprint::Part& part) const {
    const ComponentType* type = ComponentType::Find(part.Type);
    if (!type) {
      return Report("no component is called " + part.Type);
    }
    std::unique_ptr<Component> created = type->Create();
    Component& component = *created;
    object.Attach(std::move(created));
    for (const Blueprint::Setting& setting : part.Settings) {
      const ComponentSetting* known = type->FindSetting(setting.Name);
      if (!known) {
        Report(part.Type + " has no " + setting.Name);
      } else if (!known->Apply(component, {setting.Value, find_asset_})) {
        Report(part.Type + " cannot have \"" + setting.Value + "\" as " + setting.Name);
      }
    }
  }

 private:
  void Report(const std::string& problem) const {
    Console::Write(ConsoleType::Warning, place_ + ": " + problem);
  }

  std::string place_;
  const AssetFinder& find_asset_;
};

}  // namespace

std::unique_ptr<SceneObject> Blueprint::Build(const AssetFinder& find_asset) const {
  if (Nodes.empty()) throw RecordError();
  std::vector<SceneObject*> objects;
  std::unique_ptr<SceneObject> root = SceneObject::CreateBlueprint(Nodes[0].Name);
  for (const Node& node : Nodes) {
    const auto parent = static_cast<size_t>(node.Parent);
    if (!objects.empty() && parent >= objects.size()) throw RecordError();
    if (node.Layer < 0 || node.Layer > 31) throw RecordError();
    SceneObject& object = objects.empty() ? *root : *objects[parent]->AddChild(node.Name);
    objects.push_back(&object);
    object.SetTag(node.Tag);
    object.SetLayer(node.Layer);
    object.SetStatic(node.IsStatic);
    object.SetActive(node.IsActive);
    object.SetLocalPosition(node.Position);
    object.SetLocalEulerAngles(node.Angles);
    object.SetLocalScale(node.Scale);
    const PartBuilder builder(&object == root.get() ? node.Name : root->GetName() + "/" + node.Name,
                              find_asset);
    for (const Part& part : node.Parts) builder.AddTo(object, part);
  }
  return root;
}

}  // namespace Pellix::inline Platform
