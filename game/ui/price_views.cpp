#include "game/ui/price_views.h"

#include "engine/core/text.h"
#include "engine/sound/sound.h"
#include "engine/ui/visuals.h"
#include "game/contracts/items.h"
#include "game/contracts/shop.h"
#include "game/data/config/icons.h"
#include "game/data/progress/game_section.h"
#include "game/ui/panel.h"

COMPONENT(UIItemPriceUpgrade)
COMPONENT(UIPrices)

void UIItemPriceUpgrade::SetSprite(std::string picture) {
    UIItemCount::SetSprite(std::move(picture));
    auto* image = GetInChildren<Image>();
    const float scale = image->IsModel() ? 1.5f : 1; // cars look small among icons
    image->GetTransform().SetLocalScale({scale, scale, 1});
}

void UIItemPriceUpgrade::SetState(States state) { Get<Animator>()->SetBool(AnimatorParams::IsOn, state == States::NotEnought); }
bool UIItemPriceUpgrade::IsEnought() const { return !Get<Animator>()->GetBool(AnimatorParams::IsOn); }
void UIItemPriceUpgrade::ShowCantPay() { Get<Animator>()->Play("lacking"); }

void UIPrices::OnCreated() {
    _ierarchyPriceUpgrades._placeHolder = &GetTransform();
    _ierarchyPriceUpgrades._templateFile = "ui/price";
}

void UIPrices::Clear() {
    _ierarchyPriceUpgrades.DestroyAll();
    _lacking.clear();
}

void UIPrices::AddResource(ResourcesType type, int count) {
    const auto* row = ResourcesConfig::Instance().GetResourceByType(type);
    if (count <= 0 || !row) return;
    const int owned = Progress::game().GetResourceByType(type);
    const bool isEnought = owned >= count;
    if (!isEnought) _lacking.push_back(type);
    CreateItem(isEnought ? std::to_string(count) : Format("{}/{}", owned, count), row->ico, isEnought);
}

UIItemPriceUpgrade& UIPrices::CreateItem(const std::string& count, const std::string& picture, bool isEnought) {
    using States = UIItemPriceUpgrade::States;
    auto& item = _ierarchyPriceUpgrades.CreateNewItem();
    item.SetCount(count);
    item.SetSprite(picture);
    item.SetState(isEnought ? States::Normal : States::NotEnought);
    return item;
}

void UIPrices::ShowCantPay() {
    if (Shop()) {
        using Sections = IPremiumShop::Sections;
        Shop()->Show(_lacking == std::vector{ResourcesType::Ruby} ? Sections::ruby : Sections::resourcesByRuby);
        return;
    }
    Sound::PlayOnce("event:/UI/ui_refuse");
    for (const auto& item : _ierarchyPriceUpgrades.GetAllElements())
        if (!item->IsEnought()) item->ShowCantPay();
}
