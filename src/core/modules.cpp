/*
 * Loads modules when they are required or when a name they define is first missed. `add` and
 * `addData` note in `files` which path defines a name, and the constructor hooks the global table
 * and `Config` to `resolve`, which looks there and calls `require`. `require` keeps each result in
 * `loaded`; `run` does the work, either by calling a C++ publisher or by reading a data file into
 * its namespace. Publishers and data must be added before their names can be found.
 */
#include "core/modules.h"

#include "core/data.h"
#include "core/paths.h"

#include <filesystem>
#include <fstream>

namespace quest {

namespace {

std::optional<std::string> readFile(const std::string& path) {
    // Opened at the end, so that `tellg` gives the size.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return std::nullopt;
    std::string text(static_cast<size_t>(file.tellg()), '\0');
    file.seekg(0);
    file.read(text.data(), static_cast<std::streamsize>(text.size()));
    return text;
}

/// The first line that is no comment.
std::string firstLine(const std::string& path) {
    std::ifstream file(path);
    std::string line;
    do std::getline(file, line);
    while (file && (line.empty() || line[0] == '#'));
    return line;
}

/// The class to derive from: a singleton stands for its own, and a table that is no class for one without
/// members.
Ref<Class> classOf(const Value& base) {
    if (base.isNothing()) return nullptr;
    if (Class* type = base.object<Class>()) return type;
    if (Class* type = base.object() ? base.object()->type() : nullptr) return type;
    const auto unknown = make<Class>();
    unknown->registered = false;
    return unknown;
}

}

// The loader keeps the map that the start-up supplied; one that is put in its place later is not seen.
Modules::Modules() {
    Names& names = Game::current().names;
    files = names.defined("NewModelFile").table();
    if (!files) files = make<Table>();
    names.set("NewModelFile", files);
    names.resolve = [](const Value& name) {
        return theModules().resolve(name, [&] { return Game::current().names.defined(name); });
    };
    Config& config = Game::current().the<Config>();
    names.set("Config", &config);
    // Namespaces share the map with global names and are told apart by the prefix: `ItemData` is
    // looked up as "Config_ItemData".
    config.resolve = [](const Value& space) {
        return theModules().resolve("Config_" + std::string(space.text()),
                                    [&] { return Game::current().the<Config>().defined(space); });
    };
}

void Modules::add(std::string_view path, std::initializer_list<std::string_view> names, Publish publish) {
    publishers_[std::string(path)] = std::move(publish);
    for (const std::string_view name : names) files->set(name, path);
}

void Modules::addData(const std::string& folder) {
    read = [folder](const std::string& path) { return readFile(folder + "/" + path + ".data"); };
    // Reads only the headers; the rows wait for the first lookup. "config/item_data.data" becomes
    // the path "config/item_data". A missing config folder raises an error here.
    for (const auto& file : std::filesystem::directory_iterator(folder + "/config")) {
        if (file.path().extension() != ".data") continue;
        const std::string path = "config/" + file.path().stem().string();
        data_.insert(path);
        const std::string space = readDataHeader(path, firstLine(file.path())).space;
        if (!space.empty()) files->set("Config_" + space, path);
    }
}

Value Modules::resolve(const Value& key, const std::function<Value()>& defined) {
    const Value path = files->get(key);
    if (path.isNothing() || lazy_loaded_paths->get(path)) return {};
    // Cleared before loading, so a lookup of the same name from inside the module finds nothing
    // instead of starting the load again.
    files->set(key, {});
    lazy_loaded_paths->set(path, true);
    const Value result = require(path.text());
    // True means that the module has put its names in place itself, so the name is read from
    // there; otherwise the result is the value.
    return result == Value(true) ? defined() : result;
}

bool Modules::has(std::string_view path) const {
    const std::string name(path);
    return publishers_.contains(name) || data_.contains(name);
}

Value Modules::require(std::string_view path) {
    if (const Value& known = loaded->get(path)) return known;
    loaded->set(path, true); // a module that requires itself while it loads gets on with it
    try {
        const Value result = run(std::string(path));
        loaded->set(path, result);
        return result;
    } catch (...) {
        // Without this the early mark would stay, and the next `require` would take the failed
        // module for loaded.
        loaded->set(path, {});
        throw;
    }
}

// Runs the module even if it is loaded. When that fails, the former result stays.
void Modules::reload(std::string_view path) {
    loaded->set(path, run(std::string(path)));
}

Value Modules::run(const std::string& path) {
    // A C++ publisher goes before a data file of the same path.
    if (const auto publisher = publishers_.find(path); publisher != publishers_.end()) {
        publisher->second(Game::current().names);
        return true;
    }
    std::optional<std::string> text = read && staysInside(path) ? read(path) : std::nullopt;
    if (!text) error("module '" + path + "' not found");

    const DataFile file = readData(path, std::move(*text));
    Ref<Table> space = file.table;
    Config& config = Game::current().the<Config>();
    if (file.replaces || (!file.space.empty() && !config.defined(file.space).table()))
        config.set(file.space, space);
    // Fills the table that is already there, so whoever holds it sees the new entries. Names that
    // the file does not mention keep their values.
    if (!file.replaces && !file.space.empty()) {
        space = config.defined(file.space).table();
        for (auto [name, value] : *file.table) space->set(name, value);
    }
    // Runs after the merge and on every reload, so an extension gets the whole namespace and must
    // bear being applied again.
    for (const Extend& extend : extensions_[path]) extend(*space);
    return file.space.empty() ? Value(space) : Value(true);
}

Table* config(std::string_view space) {
    return Game::current().the<Config>().getNamed(space).table();
}

Ref<Class> BaseClass(Ref<Class> base) {
    const auto type = make<Class>(std::move(base));
    // Listed so that `clearSuperClass` can reach it.
    Game::current().names.classes.push_back(type);
    return type;
}

Object* getSuperClass(Class& type) {
    return type.registered ? &type.members() : nullptr;
}

// Also forgets which paths define which names, so what has not been loaded by name no longer
// resolves. `loaded` is kept.
void clearSuperClass() {
    for (const Ref<Class>& type : Game::current().names.classes) type->registered = false;
    theModules().files->clear();
    theModules().lazy_loaded_paths->clear();
}

void publishModules(Names& names) {
    Modules& modules = theModules();
    names.type<Modules>("Modules")
        .field("loaded", &Modules::loaded)
        .method("require", &Modules::require)
        .method("reload", &Modules::reload);
    names.set("modules", &modules);
    names.variable("lazy_loaded_paths", modules.lazy_loaded_paths);
    names.function("require", [](std::string_view path) { return theModules().require(path); });
    names.function("BaseClass", [](const Value& base) { return BaseClass(classOf(base)); });
    names.function("getSuperClass", [](const Value& type) {
        // A singleton stands for its own class here, as it does in `classOf`.
        const bool is_singleton = dynamic_cast<SetUp*>(type.object());
        Class* known = is_singleton ? type.object()->type() : type.object<Class>();
        return known ? getSuperClass(*known) : nullptr;
    });
    names.function("clearSuperClass", clearSuperClass);
}

}
