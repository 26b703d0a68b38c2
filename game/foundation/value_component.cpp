#include "game/foundation/value_component.h"

#include <algorithm>
#include <stdexcept>

void ValueComponent::SetCurrent(float value) {
    if (!(value >= Min)) throw std::invalid_argument("Current value can not be smaller than Min value");
    if (value > _max) throw std::invalid_argument("Current value can not be bigger than Max value");
    _current = value;
    _onChangeCurrent(value);
    if (_current == 0) _onCurrentIsOver();
}

void ValueComponent::SetMax(float value) {
    if (!(value >= 0)) throw std::invalid_argument("Max value can not be smaller than zero");
    _max = value;
    if (_current > value) SetCurrent(value);
    _onChangeMax(value);
}

void ValueComponent::Decrease(float value) { SetCurrent(std::max(_current - value, Min)); }
void ValueComponent::Increase(float value) { SetCurrent(std::min(_current + value, _max)); }
