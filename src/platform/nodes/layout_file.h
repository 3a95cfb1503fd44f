#pragma once

#include "platform/scene/timeline.h"

namespace quest {

/// A layout: a tree of nodes and its animations, as a file describes them. What stands between the braces of
/// a node without a name of its own are its children:
///     {
///         type = "panel", name = "root", size = {720, 1280},
///         {type = "image", name = "background", at = {360, 640}, image = "resource/bigbg/bigbg_2.png"},
///         {type = "panel", name = "main_panel", at = {360, 640}, anchor = {0.5, 0.5}, size = {600, 400},
///             {type = "label", name = "title", at = {300, 370}, text = TI18N("規則"), font_size = 28},
///             {type = "button", name = "ok_btn", at = {300, 60}, images = {"button_blue"}},
///         },
///         animations = {ui_start = {main_panel = {scale = {{0, 0.3}, {0.3, 1, "back_out"}}}}},
///     }
/// The types and what can be said about each stand in layout_file.cpp, the animations in timeline.h.
class LayoutFile : public Object {
public:
    /// Null if there is no such file. Each file is read once.
    static Ref<LayoutFile> load(std::string_view path);
    /// The next load reads the file anew.
    static void forget(std::string_view path);
    /// An error names the file and what is wrong in it.
    static Ref<LayoutFile> read(const Value& description);

    /// New nodes each time.
    Ref<Node> build() const;
    /// Only the node of that name and what is below it, such as a template that is shown several times.
    Ref<Node> build(std::string_view name) const;
    /// For a tree that was built from this file.
    Ref<Timeline> timeline(Node& root) const;

private:
    struct Kind;
    struct Part;

    static Part readPart(const Value& description);
    static const Part* find(const Part& part, std::string_view name);
    static Ref<Node> build(const Part& part);
    void readAnimations(const Value& animations);

    std::string path_ = "a layout";
    std::shared_ptr<const Part> root_;
    std::shared_ptr<const LayoutAnimations> animations_;
};

}
