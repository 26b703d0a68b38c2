#pragma once

#include <optional>
#include <vector>

/// Goes through a list that somebody else keeps, and stands before its first element at first.
template<class T> class Iterator {
public:
    explicit Iterator(const std::vector<T>& list) : _list(&list) {}
    explicit Iterator(const std::vector<T>&&) = delete;

    /// False, also when asked again, behind the last element.
    bool MoveNext() {
        if (_index < Count()) ++_index;
        if (_index >= Count()) return false;
        _current.reset();
        return true;
    }
    /// Read from the list once after each move. Throws before the first one.
    const T& Current() {
        if (!_current) _current = _list->at(std::size_t(_index));
        return *_current;
    }
    void Reset() {
        _index = -1;
        _current.reset();
    }

    int Index() const { return _index; }
    bool IsFirst() const { return _index == 0; }
    bool IsLast() const { return _index == Count() - 1; }
    const T& First() const { return _list->at(0); }
    const T& Last() const { return _list->at(_list->size() - 1); }

private:
    int Count() const { return int(_list->size()); }

    const std::vector<T>* _list;
    int _index = -1;
    std::optional<T> _current;
};
