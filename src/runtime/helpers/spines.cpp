#include "runtime/helpers/spines.h"

#include "core/build_globals.h"
#include "core/clock.h"
#include "core/modules.h"
#include "core/strings.h"
#include "runtime/device/version.h"
#include "services/battle_services.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr const char* DEFAULT_EFFECT = "E88888";

/// The model's folder is the second part of the path, as in spine/H30001/action.json.
std::string folderOf(std::string_view skeleton) {
    const std::vector<std::string> parts = Split(skeleton, "/");
    // A path without a slash has no second part and gives an empty folder, which is not noted for
    // download and leads to the default model.
    return parts.size() > 1 ? parts[1] : "";
}

SpineFiles standIn(std::string_view folder) {
    // Effects are told by the first letter of their folder: E12 gets the default effect, H30001
    // the default model.
    return folder.starts_with('E') ? PathTool::getSpineByName(DEFAULT_EFFECT) : PathTool::defaultSpine();
}

bool hasFile(std::string_view path) {
    return !path.empty() && PathTool::isFileExist(path);
}

}

PixelFormat getPixelFormat(std::string_view name) {
    // At quality 3 any name gets the full format. Below that only an E name with a 1 in the table
    // does; without the table, every name gets the small one.
    if (build().EQUIPMENT_QUALITY == 3 && !name.empty()) return PixelFormat::RGBA8888;
    if (!name.starts_with('E')) return PixelFormat::RGBA4444;
    const Table* special = config("SpecialSpineData");
    const bool is_special = special && special->get("data_effect")[name].number() == 1;
    return is_special ? PixelFormat::RGBA8888 : PixelFormat::RGBA4444;
}

Ref<SkeletonAnimation> spSkeletonAnimationCreate(std::string_view skeleton, std::string_view atlas,
                                                 PixelFormat) {
    const std::string folder = folderOf(skeleton);
    // Noted before the files are looked for, so a missing model gets onto the list too. The folder
    // is its own key, so asking again adds no second entry.
    if (isHandedOut(build().PLATFORM_NAME) && !folder.empty())
        Game::current().the<SpineLists>().down_spine_list->set(folder, folder);
    Ref<Skeleton> model;
    if (hasFile(skeleton) && hasFile(atlas))
        theClock().guard([&] { model = theSkeletons().load(std::string(skeleton), std::string(atlas)); });
    if (!model) {
        const SpineFiles files = standIn(folder);
        model = theSkeletons().load(files.skeleton, files.atlas);
    }
    return make<SkeletonAnimation>(model);
}

Ref<SkeletonAnimation> createSpineByName(const SpineOptions& options) {
    const auto [skeleton, atlas] = PathTool::getSpineByName(options.name, options.action);
    const auto usual = options.name.starts_with('H') ? getPixelFormat(options.name) : PixelFormat::RGBA4444;
    const auto spine = spSkeletonAnimationCreate(skeleton, atlas, options.format.value_or(usual));
    spine->setScale(options.scale.number(1));
    // Without a parent, the returned reference is what the caller has to keep or add to a node.
    if (options.parent) options.parent->addChild(spine, options.depth);
    return spine;
}

Ref<SkeletonAnimation> createSpineByJson(std::string_view folder, std::string_view file, double scale) {
    const std::string path = "spine/" + std::string(folder) + "/" + std::string(file);
    if (!PathTool::isFileExist(path + ".json")) return nullptr;
    const auto spine = spSkeletonAnimationCreate(path + ".json", path + ".atlas");
    spine->setScale(scale);
    return spine;
}

std::string effectName(int id) {
    const Table* effects = config("EffectData");
    // Without the table the name is empty, so callers need not expect a failure.
    return effects ? std::string(effects->get("data_effect_info")[id].text()) : "";
}

Ref<SkeletonAnimation> createEffectSpine(const EffectOptions& options) {
    const auto [skeleton, atlas] = PathTool::getSpineByName(options.name);
    const auto effect =
        spSkeletonAnimationCreate(skeleton, atlas, options.format.value_or(getPixelFormat(options.name)));
    effect->setPosition(options.position);
    // The animation is set only while dont_play holds nothing; otherwise the caller has to start
    // it.
    if (options.dont_play.isNothing()) effect->setAnimation(0, options.action, options.loop);
    effect->setAnchor(options.anchor);
    effect->on_complete = options.on_complete;
    return effect;
}

Ref<SkeletonAnimation> createArmature(std::string_view name, std::optional<std::string> action) {
    if (name.find('E') != name.npos) action.reset(); // an effect has one set of files
    const auto body = createSpineByName({.name = std::string(name), .action = std::move(action)});
    BattleController& battle = BattleController::getInstance();
    // Outside a normal battle the body runs at the speed of the battle's model, read once here; a
    // later change of speed does not reach it through this call.
    body->setTimeScale(battle.getIsNoramalBattle() ? 1 : battle.getModel().getTimeScale());
    // The anchor is the middle of the lower edge, so the body stands on its position.
    body->setAnchor({0.5, 0});
    return body;
}

void publishSpines(Names& names) {
    SpineLists& lists = Game::current().the<SpineLists>();
    names.variable("__spine_list", lists.spine_list);
    names.variable("__down_spine_list", lists.down_spine_list);
    names.function("getPixelFormat",
                   [](std::optional<std::string> name) { return getPixelFormat(name.value_or("")); });
    names.function("spSkeletonAnimationCreate",
                   [](std::optional<std::string> skeleton, std::optional<std::string> atlas) {
                       // Absent paths become empty ones, which hasFile rejects, so the result is
                       // the default model.
                       return spSkeletonAnimationCreate(skeleton.value_or(""), atlas.value_or(""));
                   });
    names.function("createSpineByName", createSpineByName);
    names.function("createSpineByJson",
                   [](std::string_view folder, std::string_view file, std::optional<double> scale) {
                       return createSpineByJson(folder, file, scale.value_or(1));
                   });
    names.function("createEffectSpine", createEffectSpine);
    names.function("createArmature", [](std::optional<std::string> name, std::optional<std::string> action) {
        // The fallback name has no E in it, so a given action is kept.
        return createArmature(name.value_or("H99999"), std::move(action));
    });
}

}
