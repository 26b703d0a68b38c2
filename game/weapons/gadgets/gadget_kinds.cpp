#include "game/weapons/gadgets/gadget_kinds.h"

#include "engine/render/model.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/contracts/fight.h"
#include "game/data/config/equipment_tables.h"
#include "game/weapons/hits.h"

COMPONENT(Car_Medikit)
COMPONENT(Car_TurboEnforcer)
COMPONENT(Car_Bombreplicator)
COMPONENT(Car_Powershield)
COMPONENT(Car_Speedbooster)
COMPONENT(MultyplierResourcesGadget)
COMPONENT(MultyplierResourcesGadget_ChangerResourceVisualByAnimation)
COMPONENT(Car_KnockBack)

void PeriodicGadget::OnStep() {
    if (!Fight::IsGamePlay() || (_time += Time::Delta()) < _period) return;
    _time = 0;
    if (_active) Work();
}

void Car_Medikit::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    const auto& values = As<Gadgets_Config::Upgrade_Medikit>(upgrade);
    _period = values.timeToCheckPlayerHP;
    pointsHpHealing = values.pointsHpHealing;
    PeriodicGadget::Init(upgrade, equipmentable);
}
void Car_Medikit::Work() {
    if (_equipmentable->CurrentHP() >= _equipmentable->StartHP()) return;
    _equipmentable->AddMedkitHp(pointsHpHealing);
    Sound::PlayOnce("event:/Weapons/Gadgets/medikit", GetTransform().Position());
    if (Crosses) Crosses->Play();
}

void Car_TurboEnforcer::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    const auto& values = As<Gadgets_Config::Upgrade_TurboEnforcer>(upgrade);
    _period = values.timeToAdd;
    _percentAdd = values.percentAdd;
    PeriodicGadget::Init(upgrade, equipmentable);
}

void Car_Bombreplicator::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    _period = As<Gadgets_Config::Upgrade_Bombreplicator>(upgrade).TimeToNext;
    if (const auto* model = Object().GetInChildren<Model>()) _bomb = model->Part("bomb");
    PeriodicGadget::Init(upgrade, equipmentable);
}
void Car_Bombreplicator::OnStep() {
    if (_active) PeriodicGadget::OnStep(); // a bomb doesn't grow while the gadget is off
    constexpr float Steps = 10;
    if (_bomb) _bomb->SetLocalScale(Vec3::One() * (std::floor(_time / _period * Steps) / Steps));
}
void Car_Bombreplicator::Work() {
    _equipmentable->AddBomb(1);
    Sound::PlayOnce("event:/Weapons/Gadgets/bomb_ready", GetTransform().Position());
}

void Car_Speedbooster::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    _percentAdd = As<Gadgets_Config::Upgrade_Speedbooster>(upgrade).PercentAdd;
    Car_Gadget::Init(upgrade, equipmentable);
}
void Car_Speedbooster::OnStep() {
    if (!Fight::IsGamePlay() || std::exchange(_setedSpeed, true)) return;
    _equipmentable->SetSpeedGadget(_percentAdd);
}

void Car_Powershield::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    _maxShieldHP = _currentShieldHP = As<Gadgets_Config::Upgrade_Powershield>(upgrade).ShieldPoints;
    Car_Gadget::Init(upgrade, equipmentable);
}
void Car_Powershield::SetConnector(Transform& connector) {
    if (!_shieldGFX_GO) return;
    _marks.clear();
    for (auto* mark : _shieldGFX_GO->GetAllInChildren<GroundMark>()) _marks.push_back(mark);
    Transform& seen = _shieldGFX_GO->GetTransform();
    seen.SetParent(&connector, false);
    seen.SetLocalPosition({});
    seen.SetLocalRotation({});
    seen.SetLocalScale(Vec3::One());
}
float Car_Powershield::SetDamageToShield(float damage) {
    if (_currentShieldHP <= 0) return damage;
    const float taken = std::min(damage, _currentShieldHP);
    _currentShieldHP -= taken;
    if (_flash < 0.5f) Sound::PlayOnce("event:/Weapons/Gadgets/shield_hit", GetTransform().Position());
    _flash = 1;
    if (_currentShieldHP <= 0) ShieldOff();
    return damage - taken;
}
void Car_Powershield::ShieldOff() {
    if (_currentShieldHP <= 0) Sound::PlayOnce("event:/Weapons/Gadgets/shield_off", GetTransform().Position());
    _currentShieldHP = 0;
    Open(false);
    if (_shieldGFX_GO) _shieldGFX_GO->SetActive(false);
}
/// Fades the shield as it is used up. A car that died in water may have some shield left, but none is shown around its wreck.
void Car_Powershield::OnFrame() {
    if (!_shieldGFX_GO || _currentShieldHP <= 0) return;
    _flash = std::max(0.0f, _flash - Time::Delta() * 4);
    const float strength = _equipmentable->CurrentHP() > 0 ? 0.25f + 0.35f * _currentShieldHP / _maxShieldHP + 0.4f * _flash : 0;
    for (const auto& mark : _marks)
        if (mark) mark->color.a = strength * (mark->shape == MarkShape::Halo ? 0.4f : 1);
}
void Car_Powershield::OnDestroyed() {
    if (_shieldGFX_GO) _shieldGFX_GO->Destroy();
}

void MultyplierResourcesGadget::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    _multiplier = As<Gadgets_Config::Upgrade_Multyplier>(upgrade).multiplier;
    Fight::handlersOnAddResource.emplace_back(this, [this](ResourcesType, int quantity) { return FuncMultiply(quantity); });
    Car_Gadget::Init(upgrade, equipmentable);
}
int MultyplierResourcesGadget::FuncMultiply(int quantity) {
    const int multiplied = Multiply(quantity);
    if (_active) {
        _rest += _multiplier * float(quantity) - float(multiplied);
        if (ShowAnimator) ShowAnimator->SetTrigger("trigger_MULTIPLY");
        Sound::PlayOnce("event:/Weapons/Gadgets/multiply", GetTransform().Position());
    }
    return multiplied;
}
void MultyplierResourcesGadget::OnDestroyed() {
    std::erase_if(Fight::handlersOnAddResource, [this](const auto& each) { return !each.first || each.first.Get() == this; });
}
void MultyplierResourcesGadget_ChangerResourceVisualByAnimation::AnimEvent_StartAnim() {
    _indexActive = _resources.empty() ? 0 : (_indexActive + 1) % _resources.size();
    for (size_t i = 0; i < _resources.size(); ++i) _resources[i]->SetActive(i == _indexActive);
}

void Car_KnockBack::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    const auto& values = As<Gadgets_Config::Upgrade_KnockBack>(upgrade);
    _period = values.timeReload;
    _force = values.force;
    _damage = values.damage;
    PeriodicGadget::Init(upgrade, equipmentable);
}
void Car_KnockBack::Work() { Start(Charge()); }
Routine Car_KnockBack::Charge() {
    if (!ShowAnimator) co_return;
    ShowAnimator->SetBool(NameId("is_CHARGE"), true);
    co_await Seconds(0.3f);
    ShowAnimator->SetBool(NameId("is_CHARGE"), false);
}
void Car_KnockBack::KnockBack() {
    if (!_active || !Fight::IsGamePlay()) return;
    const Vec3 center = GetTransform().Position();
    Sound::PlayOnce("event:/Weapons/Gadgets/knock_back", center);
    if (Wave) Wave->Play();
    Blast blast{center, RadiusCheck, _force, Explosion_Radius, _team};
    blast.isSparingFriends = true;
    const Weapon weapon = Weapon{GetInParents<IActor>(), EquipmentType::Gadget}.NotForWeek();
    blast.GoOff([&](IActor& victim) {
        const float distance = std::clamp(Distance(center, victim.Position()) - victim.RadiusBody(), 0.01f, RadiusCheck);
        victim.TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, _damage * (1 - distance / RadiusCheck), weapon);
    });
}
