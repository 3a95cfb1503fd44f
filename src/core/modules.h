#pragma once

#include "core/game.h"

#include <unordered_set>

namespace quest {

/// Loads modules, each once: C++ modules, which publish names, and files of design data, which fill a
/// namespace of `Config`. A module loads when its path is required or when a name of its own is first read.
class Modules : public Object {
public:
    using Publish = std::function<void(Names&)>;
    using Extend = std::function<void(Table& space)>;

    Modules();

    /// Enters a C++ module under its path, with the global names that load it.
    void add(std::string_view path, std::initializer_list<std::string_view> names, Publish publish);
    /// Enters all design data of a folder: "config/item_data" is the file config/item_data.data in it.
    void addData(const std::string& folder);
    /// Runs after every load of a data file, so that functions written in C++ stand beside its tables.
    void extend(std::string_view path, Extend extend) {
        extensions_[std::string(path)].push_back(std::move(extend));
    }

    /// Whether a module of this path was entered.
    bool has(std::string_view path) const;
    /// The value that the module gave, or true for one that only defined names.
    Value require(std::string_view path);
    /// Runs the module again. Should that fail, what it defined before stays.
    void reload(std::string_view path);

    /// The modules that have run, with what they gave. One that is taken out runs again when it is required.
    Ref<Table> loaded = make<Table>();
    /// Which path defines a global name, or a namespace, as "Config_ItemData". An entry goes when it is used.
    Ref<Table> files;
    /// The paths that the first reading of a name has loaded.
    Ref<Table> lazy_loaded_paths = make<Table>();
    /// Where the text of a data file comes from; nothing for a file that is not there.
    std::function<std::optional<std::string>(const std::string& path)> read;

private:
    Value run(const std::string& path);
    Value resolve(const Value& key, const std::function<Value()>& defined);

    std::unordered_map<std::string, Publish> publishers_;
    std::unordered_set<std::string> data_;
    std::unordered_map<std::string, std::vector<Extend>> extensions_;
};

inline Modules& theModules() {
    return Game::current().the<Modules>();
}

/// The root of the design data. A namespace loads its file when it is first read.
class Config : public LazyTable {};

/// A namespace of the design data, such as `config("ItemData")`, or null for one that was not supplied.
Table* config(std::string_view space);

/// Makes a class while the program runs; the base may be a C++ class.
Ref<Class> BaseClass(Ref<Class> base = nullptr);
/// The members of the class, see Class::members, or null for a class that the registry does not hold.
Object* getSuperClass(Class& type);
/// Empties the class registry and ends the loading of names at their first reading.
void clearSuperClass();

void publishModules(Names& names);

}
