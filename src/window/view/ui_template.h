#pragma once

#include "core/hook.h"
#include "platform/nodes/layout_file.h"

namespace quest {

/// Base of widgets whose look comes from a layout file. All widgets of one layout share what was read from
/// it; the last one lets go of it.
class UITemplate : public Object {
public:
    /// The path of a layout file given here takes the place of `template_name`.
    void InitTemplateInfo(Node* parent = nullptr, std::string_view layout = {});
    void setParent(Node* parent);
    void DeleteMe();

    void setEnabled(bool enabled);
    bool getEnabled() const { return enabled_; }
    /// A hidden widget takes no touches. Shown again, it is as enabled as it was.
    void setVisible(bool visible);
    bool getVisible() const { return visible_; }

    void addChild(Ref<Node> child);
    void removeChild(Node* child);
    void removeAllChildren();
    void setPosition(Point position);
    Point getPosition() const;
    void registerNodeScriptHandler();
    /// How many owners the root has.
    uint32_t getReferenceCount() const;

    // What the widgets of one layout share.
    bool isClone() const;
    void addTemplate(Ref<LayoutFile> prototype);
    void removeTemplate();
    Ref<Node> clone() const;

    Hook<> onEnter, onExit;

    std::string template_name;
    Ref<Node> root_wnd;
    bool is_opening = false;

private:
    bool enabled_ = true, visible_ = true;
};

void publishUITemplate(Names& names);

}
