#include "game/ui/pictures.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/store/json.h"
#include "engine/ui/visuals.h"

namespace {
struct Icon {
    std::string name, picture;
    Color color;
    FIELDS(name, picture, color)
};
struct Icons {
    std::vector<Icon> icons;
    FIELDS(icons)
};
const Icon* Find(const std::string& name) {
    static const Icons known = [] {
        Icons read;
        Json::ReadAsset("config/icons.json", read);
        return read;
    }();
    for (const Icon& icon : known.icons)
        if (icon.name == name) return &icon;
    return nullptr;
}
}

namespace Pictures {
void Show(Image& image, const std::string& name) {
    if (const Icon* icon = Find(name)) {
        image.SetPicture(icon->picture);
        image.color = icon->color;
    } else {
        image.SetPicture(name.empty() || name.find(':') != name.npos ? name : "icon:" + name);
    }
}

std::string TextTag(const std::string& name) {
    const Icon* icon = Find(name);
    const std::string picture = icon ? icon->picture : name;
    if (picture.starts_with("model:") || picture.starts_with("front:") || picture.empty()) return "";
    const std::string tag = "<icon=" + (picture.starts_with("icon:") ? picture.substr(5) : picture) + ">";
    return icon ? "<color=" + FormatValue(icon->color) + ">" + tag + "</color>" : tag;
}
}
